/*
 * Extends the event dialog with the contents of the columns "str1" to "str8". Both kinds let the
 * base class fill the common parts first, then read the columns into reward items or hero
 * portraits and hide places without content. A malformed entry costs only its own place, not the
 * whole dialog.
 */
#include "features/festivals/EventDialogKinds.h"

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItemVis.h"
#include "foundation/Errors.h"
#include "foundation/Localized.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroCollectionPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using enum engine::Need;
constexpr std::size_t strs = 8;

std::string Str(const Row& event, std::size_t number) { return event.GetOr("str" + std::to_string(number), ""); }

// Only the key is required: "gold|3|50" gives 3 stars, a quantity of 50 and no text, while "gold"
// alone gives -1 and 1.
void ShowItem(RewardItemVis& vis, const std::string& item) {
  const auto parts = SplitAll(item, '|');
  const auto number = [&](std::size_t part, std::int32_t missing) {
    // Only a part that is absent takes the default. One that is present but not a number throws,
    // and the callers deal with that for each entry.
    if (part >= parts.size()) return missing;
    const auto value = ParseInteger<std::int32_t>(parts[part]);
    return value ? *value : throw FormatError("invalid number in \"" + item + "\"");
  };
  const std::int32_t stars = number(1, -1), quantity = number(2, 1);
  vis.SetRewardByKey(std::string(parts[0]), stars, quantity,
                     parts.size() > 3 ? Localized(std::string(parts[3])) : std::string());
}

}  // namespace

// --- festivals ---

void EventDialog_FestivalEvent_Base::Bind(engine::Binding& bind) {
  EventDialog::Bind(bind);
  bind("currencies", currencies_, Optional);
  bind("rewards", rewards_, Optional);
  bind("currencyContainer", currencyContainer_, Optional);
  bind("rewardsContainer", rewardsContainer_, Optional);
  bind("background2", background2_, Optional);
}

void EventDialog_FestivalEvent_Base::Fill(const Row& event) {
  EventDialog::Fill(event);
  ShowImage(background2_, event.GetOr("background_image", ""));
  ShowItems(event, 1, currencies_, currencyContainer_);
  // The second half starts at 1 + 8 / 2 = 5, so rewards come from "str5" to "str8".
  ShowItems(event, 1 + strs / 2, rewards_, rewardsContainer_);
}

void EventDialog_FestivalEvent_Base::ShowItems(const Row& event, std::size_t firstStr, const Places& places,
                                               const engine::Ref<engine::SceneObject>& container) {
  bool any = false;
  for (std::size_t i = 0; i < places.size(); ++i) {
    // Places after the fourth get no item. Without this limit the currencies would run on into the
    // columns of the rewards.
    const std::string item = i < strs / 2 ? Str(event, firstStr + i) : std::string();
    // The result of Guard decides whether the place is shown, so an item that fails to load leaves
    // no half-filled place.
    const bool isShown = !item.empty() && Logger::Guard([&] { ShowItem(*places[i], item); });
    SafeSetActive(places[i], isShown);
    any = any || isShown;
  }
  SafeSetActive(container, any);
}

// --- heroes ---

void EventDialog_HeroEvent_Base::Bind(engine::Binding& bind) {
  EventDialog::Bind(bind);
  bind("portraits", portraits_, Optional);
  bind("rewardItems", rewardItems_, Optional);
}

void EventDialog_HeroEvent_Base::Fill(const Row& event) {
  EventDialog::Fill(event);
  for (std::size_t i = 0; i < portraits_.size(); ++i) {
    // Both places are hidden first, so that nothing from an earlier filling remains if the column
    // is empty or fails.
    SafeSetActive(portraits_[i], false);
    if (i < rewardItems_.size()) SafeSetActive(rewardItems_[i], false);
    const std::string shown = i < strs ? Str(event, i + 1) : std::string();
    if (shown.empty()) continue;
    try {
      const auto parts = SplitAll(shown, '|');
      std::string_view kind = parts[0];
      // The suffix is removed only for the lookup in heroData; init still receives the full key.
      if (kind.ends_with("_a")) kind.remove_suffix(2);
      engine::SceneObject* place = nullptr;
      if (GameData::Current().heroData.Has(kind)) {
        portraits_[i]->init(std::string(parts[0]), std::string(parts.size() > 1 ? parts[1] : ""));
        place = &portraits_[i]->Object();
      } else if (i < rewardItems_.size()) {
        ShowItem(*rewardItems_[i], shown);
        place = &rewardItems_[i]->Object();
      }
      if (!place) continue;
      place->SetActive(true);
      // Portraits and items come from separate lists; the index of the column keeps them in the
      // order of the data when they are mixed.
      place->SetSiblingIndex(i);
    } catch (const std::exception& error) {
      // Caught inside the loop, so the remaining columns are still shown.
      Logger::Exception(error, "failed to make portrait for hero event", Logger::LocalAndRemote,
                        {{"templateKey", event.GetOr("template_key", "null")}});
    }
  }
}

}  // namespace corvane
