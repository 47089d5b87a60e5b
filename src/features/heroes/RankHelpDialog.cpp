#include "features/heroes/RankHelpDialog.h"

#include "battle/units/Character.h"
#include "features/heroes/RankFusionHelper.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RankHelpDialog::SetHero(const Character& hero) {
  const std::string className = Localized("hero_classname_" + hero.Archetype);
  std::string text;
  const std::int32_t highest = GameData::Current().gameDefs.GetOr("rankup_fusion_max_rank", 3);
  for (std::int32_t rank = 2; rank <= highest; ++rank) {
    text += "<b>" + Localized("rank_help_tier_info", {className, rank}) + "</b>\n";
    if (const auto recipe = RankFusionHelper::FactoryForCharacterAndRank(hero, rank))
      for (const auto& cell : recipe->requirements) text += "<space=1em>" + cell.GetLocalizedDescription(false) + '\n';
  }
  text += Localized("rank_help_divider") + Localized("rank_help_used_in_" + hero.Archetype);
  NullSafeSetTextFromLoc(DialogTitleText, "rank_help_title", {className});
  NullSafeSetText(DialogMessage, text);
  BeginScreen();  // makes long texts scroll
}

}  // namespace corvane
