#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "engine/ui/Image.h"
#include "features/hud/HudIcon.h"
#include "foundation/Table.h"

namespace corvane {

class TextMarqueeComponent;

/// The icon of an active or upcoming event, with the time until it ends or starts. Features with their own tables of
/// events derive from it.
class EventButtonController : public HudIcon {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  void Init(const std::string& eventID) override;
  void Refresh() override { RefreshTimeDisplay(); }
  /// Active events come first, then those with a smaller `displayPriority`, then those that end or start sooner.
  Rank GetRank() const override;

  /// Opens the event's dialog. Returns false if it has none. Set by the feature that knows these dialogs.
  static inline std::function<bool(const std::string& eventTypeID, bool isActive)> openEventDialog;

 protected:
  /// The event's name, and what a tap shows.
  struct Texts {
    std::string name;
    std::string dialog;              ///< name of the event's dialog in the tables of dialogs
    std::string title, description;  ///< shown if there is no dialog
  };

  /// Returns an empty row for unknown events. Their icons have neither name nor time.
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
  /// Hides the icon if the event is neither active nor upcoming.
  void RefreshTimeDisplay();
  engine::Routine Count();

  engine::Ref<TextMarqueeComponent> eventNameText_, eventTimeText_;  // can be the same object
  std::string name_, time_;
  std::int32_t sortValue_, displayPriority_;
  bool isActive_ = false;
};

}  // namespace corvane
