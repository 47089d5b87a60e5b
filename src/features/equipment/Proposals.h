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

/// The server proposes what to change about a hero's equipment, and the player decides piece by piece. This is what
/// "AutoEquip" and "AutoUpgrade" have in common.
namespace Proposals {
/// Nothing was done.
void ShowFailure(ResponseResult result);
/// A dialog whose title and message begin so.
void Say(const std::string& what);
/// It worked.
void Finish(const std::string& what, TutorialSignal::Kind kind);
/// Once it has worked, or what is worn may differ after a lost connection, the proposal no longer holds.
void CloseWhenOver(ScreenDialogController& dialog);
}  // namespace Proposals

/// A jewel that is proposed, and whether the player wants it.
class ProposedJewelCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Show(const std::shared_ptr<Jewel>& jewel, bool chosen, const std::string& label);
  engine::Callbacks<bool> onChosen;

 private:
  engine::Ref<JewelVis> jewelVis_;
  engine::Ref<engine::Toggle> chooseButton_;
  engine::Ref<engine::Text> chooseButtonText_;
};

}  // namespace corvane
