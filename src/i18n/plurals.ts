type Form = 'one' | 'few' | 'many' | 'other';

const onlyOne = (n: number): Form => (n === 1 ? 'one' : 'other');

function russian(n: number): Form {
  if (!Number.isInteger(n)) return 'other';
  const [last, lastTwo] = [Math.abs(n) % 10, Math.abs(n) % 100];
  if (last === 1 && lastTwo !== 11) return 'one';
  if (last >= 2 && last <= 4 && (lastTwo < 12 || lastTwo > 14)) return 'few';
  return 'many';
}

/** The plural rules of the app's three languages, for script engines that come without any. */
export class PluralRules {
  private readonly russian: boolean;
  constructor(language: string) {
    this.russian = language.startsWith('ru');
  }
  select(n: number): Form {
    return this.russian ? russian(n) : onlyOne(n);
  }
  resolvedOptions() {
    return { pluralCategories: this.russian ? ['one', 'few', 'many', 'other'] : ['one', 'other'] };
  }
}
