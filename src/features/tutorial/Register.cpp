#include "engine/Templates.h"
#include "features/tutorial/TutorialItemRewardDialog.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlay.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterTutorial() {
  Services::Set<RunningTutorials>(std::make_shared<TutorialManager>());
  engine::Templates::Components<TutorialOverlay>();
  engine::Templates::Register<TutorialItemRewardDialog>("TutorialItemRewardDialog");
  Examples::Add([](TutorialItemRewardDialog& dialog) {
    dialog.show({"icon_soft_currency", "icon_basic_scroll", "icon_energy"},
                {"currency_soft_currency_plural", "currency_basic_scroll", "currency_energy"}, {});
  });
}

}  // namespace corvane
