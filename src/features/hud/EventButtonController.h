#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "engine/ui/Image.h"
#include "features/hud/HudIcon.h"
#include "foundation/Table.h"

namespace corvane {

class TextMarqueeComponent;

/// An event that runs or is to come, with the time until it ends or begins. Features whose events stand in tables of
/// their own derive from it.
class EventButtonController : public HudIcon {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  void Init(const std::string& eventID) override;
  void Refresh() override { RefreshTimeDisplay(); }
  /// What runs comes first, then what is more important, then what ends or begins sooner.
  Rank GetRank() const override;

  /// Shows what the event brings; false when it has no dialog of its own. Set by who knows the dialogs of events.
  static inline std::function<bool(const std::string& eventTypeID, bool isActive)> openEventDialog;

 protected:
  /// What the event is called, and what a tap tells of it.
  struct Texts {
    std::string name;
    std::string dialog;              ///< the event's own, by the name that tables of dialogs know
    std::string title, description;  ///< said where there is none
  };

  /// None for an event that nobody knows: such a button has neither name nor time.
  virtual Row GetDataRow() const;
  virtual std::string GetTimeSpanID() const;
  virtual Texts TextsOf(const Row& row) const;
  virtual void SetButtonImagery();

  std::string eventID;
  engine::Ref<engine::Image> eventImage;

 private:
  void RefreshDisplay();
  void OnButtonClicked();
  void SetEventName(std::string name);
  void SetEventTime(std::string time);
  void RefreshDisplayNameAndTime();
  /// One whose event neither runs nor is to come hides itself.
  void RefreshTimeDisplay();
  engine::Routine Count();

  engine::Ref<TextMarqueeComponent> eventNameText_, eventTimeText_;  // may be the same
  std::string name_, time_;
  std::int32_t sortValue_, displayPriority_;
  bool isActive_ = false;
};

}  // namespace corvane
