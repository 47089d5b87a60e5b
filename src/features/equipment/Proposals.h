#pragma once

#include <memory>
#include <string>

#include "account/events.h"
#include "net/CommsManager.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
class Toggle;
}  // namespace engine

namespace corvane {

class Jewel;
class JewelVis;

/// The common part of "AutoEquip" and "AutoUpgrade". The server suggests changes to a hero's equipment, and the player
/// decides about each piece.
namespace Proposals {
/// Tells the player that nothing was changed.
void ShowFailure(ResponseResult result);
/// Shows a dialog. `what` is the start of the text keys of its title and message.
void Say(const std::string& what);
/// Reports the success to the player, the screen "Equipment" and tutorials.
void Finish(const std::string& what, TutorialSignal::Kind kind);
/// Closes the dialog when equipment changes, since its suggestions are then outdated.
void CloseWhenOver(ScreenDialogController& dialog);
}  // namespace Proposals

/// A suggested jewel that the player can accept or reject.
class ProposedJewelCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// `gain` describes an upgrade.
  void Show(const std::shared_ptr<Jewel>& jewel, bool chosen, const std::string& label, const std::string& gain = {});
  engine::Callbacks<bool> onChosen;

 private:
  engine::Ref<JewelVis> jewelVis_;
  engine::Ref<engine::Toggle> chooseButton_;
  engine::Ref<engine::Text> chooseButtonText_, gainText_;
};

}  // namespace corvane
