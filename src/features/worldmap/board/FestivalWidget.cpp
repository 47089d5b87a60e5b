#include "features/worldmap/board/FestivalWidget.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace corvane {

void FestivalWidget::Bind(engine::Binding& bind) {
  bind("icon", icon_);
  bind("button", button_, engine::Need::Optional);
}

void FestivalWidget::OnCreated() {
  if (button_)
    button_->onClick.Add([this] {
      if (onTapped_) onTapped_();
    });
}

void FestivalWidget::SafeInitIcon(const std::string& bundle, const std::string& icon, std::function<void()> onTapped) {
  onTapped_ = std::move(onTapped);
  const std::string name = bundle + '/' + icon;
  if (icon.empty() || std::exchange(loadedIcon_, name) == name) return;
  SafeSetSpriteAsync(icon_, bundle, icon);
}

}  // namespace corvane
