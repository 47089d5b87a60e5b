/*
 * Finds components by class and builds copies of a prototype, from its own template or else from
 * the one found under its class name.
 */
#include "engine/Prototype.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "foundation/TypeName.h"

namespace engine {

Component* ComponentClass::On(const SceneObject& object) const {
  for (Component* component : object.Components())
    if (fits(*component)) return component;
  return nullptr;
}

std::string PrototypeBase::Name() const { return template_ ? template_->Name() : corvane::ClassName(*class_.type); }

Component& PrototypeBase::CopyInto(SceneObject* parent) const {
  const auto source = template_ ? template_ : Templates::Find(Name());
  // The built object must have a component that fits the class, because the result of On is
  // dereferenced.
  return *class_.On(Templates::Build(Name(), source.get(), class_, parent));
}

}  // namespace engine
