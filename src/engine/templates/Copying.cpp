/*
 * Turns a template's tree of nodes into live objects. Fill first creates the objects and the
 * components whose classes are known by name, then binds them. Values of other classes wait in
 * unclaimed_ until a binding calls Attach for their class, and what still waits at destruction is
 * logged for the first copy.
 */
#include "engine/templates/Copying.h"

#include <set>

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/templates/TemplateBinding.h"
#include "foundation/Logger.h"
#include "foundation/TypeName.h"

namespace engine {

Copying::Copying(const Template* source, SceneObject& root) : source_(source), root_(root) {
  // FirstCopy changes the template's flag, so its answer is kept here instead of being asked for
  // again.
  checks_ = source && source->FirstCopy();
}

Copying::~Copying() {
  if (!checks_) return;
  for (const Values& left : unclaimed_)
    corvane::Logger::Error("Template " + source_->Name() + ": unknown component " + *left.component + " on " +
                           left.object->Path());
}

void Copying::Fill() {
  if (!source_) return;
  Fill(root_, source_->Root());
  // Bind children before their parents, after all objects exist, because paths may lead anywhere.
  for (const auto& [component, values] : std::exchange(unbound_, {})) TemplateBinding::Bind(*component, values, *this);
}

void Copying::Fill(SceneObject& object, const TemplateNode& node) {
  object.tag = node.tag;
  if (node.layer) object.SetLayer(*node.layer);
  // A place equal to the default is not applied, so the object keeps the one it has.
  if (node.place != Place()) object.SetPlace(node.place);
  for (const TemplateNode& child : node.children) {
    SceneObject& part = SceneObject::Create(child.name, &object);
    if (!child.active) part.SetActive(false);
    Fill(part, child);
  }
  for (const auto& [name, values] : node.components) {
    if (const ComponentClass* type = Templates::ClassNamed(name))
      unbound_.emplace_back(&type->add(object), &values);
    else
      unclaimed_.push_back({&object, &name, &values});
  }
}

void Copying::Attach(SceneObject& object, const ComponentClass& type) {
  if (!type.add) throw corvane::KeyError(corvane::ClassName(*type.type) + " is an abstract class");
  Component& component = type.add(object);
  const auto mine = std::find_if(unclaimed_.begin(), unclaimed_.end(), [&](const Values& values) {
    return values.object == &object && *values.component == corvane::ClassName(*type.type);
  });
  const corvane::JsonObject* values = nullptr;
  if (mine != unclaimed_.end()) {
    values = mine->values;
    // Removed before binding, because Bind may lead to another Attach, which changes this list.
    // The values belong to the template and stay valid.
    unclaimed_.erase(mine);
  }
  TemplateBinding::Bind(component, values, *this);
}

}  // namespace engine
