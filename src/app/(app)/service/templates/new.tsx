import { TemplateForm } from '@/workspaces/service/templateForm';

export default function NewTemplate() {
  return <TemplateForm />;
}
