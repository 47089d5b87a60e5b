#pragma once

#include "engine/Binding.h"

namespace corvane {

/// A filter of a list, on or off. Kinds say what that means.
class AbstractFilterButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  void OnStarted() override;

  bool Active() const { return active_; }
  /// Only shows it: no hook runs.
  void SetActive(bool active);
  bool AllowsDeactivationOnClick = true;

 protected:
  /// After every tap, behind one of the others.
  virtual void OnClicked() = 0;
  virtual void OnActivated() = 0;
  virtual void OnDeactivated() = 0;

 private:
  void OnTapped();
  void Apply();
  bool active_ = false;
  bool startActive_ = false;
  bool started_ = false;
};

/// A list that can be narrowed to some star levels.
class IFilterableStarLevelCollection {
 public:
  virtual ~IFilterableStarLevelCollection() = default;
  virtual void EnableStarLevel(int starLevel) = 0;
  virtual void DisableStarLevel(int starLevel) = 0;
};

/// Filters what its template names, or else the nearest thing around it that can be.
class StarLevelFilterButton : public AbstractFilterButton {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void OnClicked() override {}
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  IFilterableStarLevelCollection* Target() const;
  engine::Ref<engine::SceneObject> targetInventoryScrollView_;
  std::int32_t starLevel_ = 1;
};

}  // namespace corvane
