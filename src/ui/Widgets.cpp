#include "ui/Widgets.h"

#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "ui/CanvasFitting.h"
#include "ui/SoundManager.h"
#include "ui/SpriteSheetButton.h"
#include "ui/SpriteSheetImage.h"
#include "ui/StyleSheet.h"
#include "ui/TabButtonGroup.h"
#include "ui/TextLocalizationController.h"
#include "ui/TextMarqueeComponent.h"
#include "ui/UIDimmer.h"

namespace corvane {

void RegisterWidgets() {
  using engine::Templates;
  Templates::Component<ExtraWideScreenCanvasScaler>("ExtraWideScreenCanvasScaler");
  Templates::Component<PlaySoundEffect>("PlaySoundEffect");
  Templates::Component<RootCanvasHelper>("RootCanvasHelper");
  Templates::Component<SetCanvasBounds>("SetCanvasBounds");
  Templates::Component<SpriteSheetButton>("SpriteSheetButton");
  Templates::Component<SpriteSheetImage>("SpriteSheetImage");
  Templates::Component<TabButtonGroup>("TabButtonGroup", "TabButtonGroup");
  Templates::Component<TextLocalizationController>("TextLocalizationController");
  Templates::Component<TextLocalizationControllerRemote>("TextLocalizationControllerRemote");
  Templates::Component<TextMarqueeComponent>("TextMarqueeComponent");
  Templates::Component<UIDimmer>("UIDimmer");

  Templates::Register<PlainParts>("PlainParts");

  engine::Text::SetLocaliser([](engine::Text& text, std::string key) {
    text.Object().GetOrAdd<TextLocalizationController>().textId = std::move(key);
  });
}

}  // namespace corvane
