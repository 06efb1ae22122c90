import { useFresh } from '@/ui/useFresh';
import { avtoErr } from '../errors';
import { fetchJobTypes } from '../serviceLists';

const offered = async () => (await fetchJobTypes()).filter((type) => type.active);

/** The job types that are offered. `data` is null until they are there. */
export const useJobTypes = () => useFresh(offered, { errorText: avtoErr });
