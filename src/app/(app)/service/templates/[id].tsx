import { useParams } from '@/ui/useParams';
import { TemplateForm } from '@/workspaces/service/templateForm';

export default function EditTemplate() {
  const { id } = useParams<{ id: string }>();
  return <TemplateForm key={id} id={id} />;
}
