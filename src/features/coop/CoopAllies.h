#pragma once

#include <functional>
#include <vector>

#include "net/CommsManager.h"
#include "protocol/coop.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class CharacterPortraitContainer_CharacterChooser;

/// An ally's team that can be borrowed, with its owner, deepest floor and remaining uses.
class CoopAllyTeamCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetAlly(const QxCoop_Ally& ally);

 private:
  engine::Ref<engine::Text> playerNameTMP_, floorCompleteTMP_, usesLeftTMP_;
  std::vector<engine::Ref<CharacterPortraitContainer_CharacterChooser>> heroContainers_;
  QxGukey owner_;
};

/// The allies' teams that the server offers. Each can be used a few times. Players can pay to reset all uses.
class CoopAllies : public engine::Component, public ItemsOf<CoopAllyTeamCell, QxCoop_Ally> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void LoadAllies();

  /// Returns null if none is selected.
  const QxCoop_Ally* selectedAlly() const;
  /// Called when the list or the selection changes.
  std::function<void()> onChanged;
  /// Returns how often the ally can still be used.
  static std::int32_t UsesLeft(const QxCoop_Ally& ally);

 private:
  void Show(CoopAllyTeamCell& cell, const QxCoop_Ally& ally) override { cell.SetAlly(ally); }
  void Selected(const QxCoop_Ally& ally) override;
  template <class Request>
  void Ask(const RequestOptions& options);
  void setAllies(std::vector<QxCoop_Ally> allies);
  std::int32_t GetRefreshCost() const;
  void ResetAllyUses();
  engine::Routine CountDown();
  bool AnyUsed() const;

  engine::Ref<ScrollViewContentController> alliesListController_;
  engine::Ref<engine::Text> usesRefreshLabel_, resetUsesButtonLabel_;
  engine::Ref<engine::Button> resetUsesButton_;
  bool isAnswerLost_ = false;  // after a lost connection
  bool isRefused_ = false;     // the list is loaded again when it is next opened
  QxGukey selected_;           // owner of the team, since each list has new records
};

}  // namespace corvane
