/*
 * Gives one component its values, parts and actions while a template is copied, by implementing
 * the hooks of Binding. Code outside the class enters through the static Bind, because the
 * constructor is private. The overrides share the state of one instance: the JSON values, the
 * names asked for so far, and the frames, plain parts and actions gathered for parts that have no
 * place in the template.
 */
#pragma once

#include "engine/Binding.h"
#include "engine/templates/Copying.h"
#include "foundation/Json.h"

namespace engine {

/// Binds one component of a copy to its template and creates missing parts.
class TemplateBinding final : public Binding {
 public:
  static void Bind(Component& component, const corvane::JsonObject* values, Copying& copy);

  void Action(std::string_view name, std::function<void()> action, Need need) override;
  // Only stores the name and builds nothing. Of several calls, the last one wins.
  void PlaceRest(std::string frame) override { frameName_ = std::move(frame); }

 protected:
  SceneObject* Part(std::string_view name, const OptionalClass& type, Need need) override;
  std::vector<SceneObject*> Parts(std::string_view name, const OptionalClass& type, Need need, int plainly) override;

  void Read(std::string_view name, bool& value) override;
  void Read(std::string_view name, std::int32_t& value) override;
  void Read(std::string_view name, float& value) override;
  void Read(std::string_view name, std::string& value) override;
  void Read(std::string_view name, Vec2& value) override;
  void Read(std::string_view name, Color& value) override;
  void Read(std::string_view name, std::vector<std::string>& value) override;
  void Read(std::string_view name, PrototypeBase& value) override;
  std::function<void()> ActionNamed(std::string_view name) override;
  void Refuse(std::string_view name, const std::string& why) override;

 private:
  // Component and copy are kept as references and the values as a pointer, so all three must
  // outlive the binding.
  TemplateBinding(Component& component, const corvane::JsonObject* values, Copying& copy)
      : component_(component), values_(values), copy_(copy) {}

  template <class Convert>
  void Take(std::string_view name, Convert&& convert);
  /// Returns the path that the template defines for a part, or null.
  const corvane::JsonValue* PathOf(std::string_view name);
  SceneObject* Named(std::string_view name, const OptionalClass& type);
  bool Holds(SceneObject& object, const OptionalClass& type);
  SceneObject* Follow(std::string_view name, const corvane::JsonValue& path, const OptionalClass& type);
  void Finish();
  void ReportUnasked(const corvane::JsonObject& members);

  // --- parts without a place in the template ---
  SceneObject& Frame();
  SceneObject& ButtonFrame();
  SceneObject* MakePlain(const std::string& name, const OptionalClass& type);
  void OfferAction(const std::string& name);

  Component& component_;
  // Not owned. Unlike the references beside it, this can be null, so check it before use.
  const corvane::JsonObject* values_;
  Copying& copy_;
  std::vector<std::string> asked_;  // only used for checks
  std::string frameName_ = "PlainBox";
  // Both frames start as null, which means that none has been set for this component yet.
  SceneObject* frame_ = nullptr;
  SceneObject* buttons_ = nullptr;
  std::vector<SceneObject*> plainParts_;
  std::vector<std::string> actions_;
};

}  // namespace engine
