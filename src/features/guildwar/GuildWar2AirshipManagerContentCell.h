#pragma once

#include <vector>

#include "engine/Binding.h"
#include "foundation/QxGukey.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;

/// An airship of the second war with its team, place and remaining time. Players can recall their own airships, or pay
/// gems for immediate arrival. Hidden once the airship is gone.
class GuildWar2AirshipManagerContentCell final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// An empty key hides the cell.
  void configure(const QxGukey& airshipID);
  const QxGukey& AirshipID() const { return airshipID_; }

 private:
  void Refresh();
  void OnViewTerritoryClicked() const;
  void OnRemoveTeamClicked() const;

  std::vector<engine::Ref<CharacterPortraitContainer>> characterPortraits_;
  engine::Ref<engine::Text> territoryNameText_, speedUpCostText_, progressPercentText_, progressStatusText_;
  engine::Ref<engine::Button> removeTeamButton_, speedUpButton_;
  engine::Ref<engine::Slider> progressBar_;
  QxGukey airshipID_;
  double nextRefresh_ = 0;
};

}  // namespace corvane
