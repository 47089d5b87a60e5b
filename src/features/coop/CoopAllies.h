#pragma once

#include <functional>
#include <vector>

#include "protocol/coop.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class CharacterPortraitContainer_CharacterChooser;

/// A team that can be borrowed: whose it is, how deep it has been, and how often it has gone along.
class CoopAllyTeamCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetAlly(const QxCoop_Ally& ally);

 private:
  engine::Ref<engine::Text> playerNameTMP_, floorCompleteTMP_, usesLeftTMP_;
  std::vector<engine::Ref<CharacterPortraitContainer_CharacterChooser>> heroContainers_;
  QxGukey owner_;
};

/// The teams that the server offers, each of them a few times. For a price all can be borrowed again at once.
class CoopAllies : public engine::Component, public ItemsOf<CoopAllyTeamCell, QxCoop_Ally> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void LoadAllies();

  /// Null until the player has chosen one.
  const QxCoop_Ally* selectedAlly() const;
  /// The chosen one is another now, or is no longer offered.
  std::function<void()> onChanged;
  /// How often that one can still be borrowed.
  static std::int32_t UsesLeft(const QxCoop_Ally& ally);

 private:
  void Show(CoopAllyTeamCell& cell, const QxCoop_Ally& ally) override { cell.SetAlly(ally); }
  void Selected(const QxCoop_Ally& ally) override;
  template <class Request>
  void Ask();
  void setAllies(std::vector<QxCoop_Ally> allies);
  std::int32_t GetRefreshCost() const;
  void ResetAllyUses();
  engine::Routine CountDown();
  bool AnyUsed() const;

  engine::Ref<ScrollViewContentController> alliesListController_;
  engine::Ref<engine::Text> usesRefreshLabel_, resetUsesButtonLabel_;
  engine::Ref<engine::Button> resetUsesButton_;
  bool isAnswerLost_ = false;  // with the line
  QxGukey selected_;           // by owner: every list brings new records
};

}  // namespace corvane
