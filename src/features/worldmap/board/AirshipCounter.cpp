#include "features/worldmap/board/AirshipCounter.h"

#include "account/ClientAccountData.h"
#include "foundation/Localized.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void AirshipCounter::Bind(engine::Binding& bind) { bind("labelText", labelText_); }

void AirshipCounter::OnEnabled() { Run(Follow()); }

engine::Routine AirshipCounter::Follow() {
  for (;;) {
    UpdateDisplay();
    co_await engine::RealSeconds(1);
  }
}

void AirshipCounter::UpdateDisplay() {
  if (!Session::Current().HasLocalPlayer()) return;
  const auto total = static_cast<std::int32_t>(LocalPlayer().getAllAirships().size());
  const std::int32_t free = total - LocalPlayer().getAirshipsBusyByContext(busyContext_);
  const bool isOld = std::exchange(totalCount_, total) != total;
  if (std::exchange(freeCount_, free) != free || isOld)
    NullSafeSetText(labelText_, Localized("airships_counter_text", {free, total}));
}

}  // namespace corvane
