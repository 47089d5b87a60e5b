#include "features/fusion/FusionMaterialChecks.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "foundation/Localized.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

using enum CheckFusionMaterialTypes;

constexpr struct {
  CheckFusionMaterialTypes type;
  const char* text;
  bool (*applies)(const Character& target, const Character& material);
} warnings[] = {{Equipment, "fusion_has_equipment",
                 [](const Character&, const Character& it) { return it.GetEquipmentCount() > 0; }},
                {HigherStar, "fusion_higher_stars",
                 [](const Character& target, const Character& it) { return target.Stars < it.Stars && it.Stars >= 3; }},
                {HigherQuality, "fusion_higher_quality",
                 [](const Character& target, const Character& it) {
                   return target.NaturalStars < it.NaturalStars && it.NaturalStars >= 3;
                 }},
                {SkilledHeroes, "fusion_skill", [](const Character&, const Character& it) {
                   return it.NaturalStars >= 3 && it.hasBeenSkilledAtleastOnce();
                 }}};

void Refuse(const char* why) { TellPlayer("refusal_title", why); }

}  // namespace

void CheckFusionMaterials(const Character& target, const std::vector<std::shared_ptr<Character>>& materials,
                          std::function<void()> goOn, std::span<const CheckFusionMaterialTypes> checksToExclude) {
  const auto checks = [&](CheckFusionMaterialTypes type) { return std::ranges::count(checksToExclude, type) == 0; };
  const auto isGood = [](const auto& it) { return it->NaturalStars >= 3 && it->IsUsableInCombat(); };
  if (checks(BarracksMin4) && LocalPlayer().getAllHeroes().size() <= materials.size() + 3)
    return Refuse("fusion_low_hero_count");
  if (checks(UnderLevel3) && LocalPlayer().AccountLevel() <= 2 && std::ranges::any_of(materials, isGood))
    return Refuse("fusion_3_plus_star_hero");
  ConfirmFusionMaterials(target, materials, std::move(goOn), checksToExclude);
}

void ConfirmFusionMaterials(const Character& target, const std::vector<std::shared_ptr<Character>>& materials,
                            std::function<void()> goOn, std::span<const CheckFusionMaterialTypes> checksToExclude) {
  std::vector<const char*> lines;
  for (const auto& material : materials)
    for (const auto& warning : warnings)
      if (material->IsUsableInCombat() && std::ranges::count(checksToExclude, warning.type) == 0 &&
          std::ranges::count(lines, warning.text) == 0 && warning.applies(target, *material))
        lines.push_back(warning.text);
  if (lines.empty()) return goOn();
  std::string message = Localized("fusion_warning_message");
  for (const char* line : lines) message += '\n' + Localized(line);
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "fusion_warning_title",
                                                   .message = std::move(message),
                                                   .onConfirmed = std::move(goOn),
                                                   .showsCancelButton = true,
                                                   .confirmButtonTitle = "fusion_maxed_skill_skillmat_confirm_button",
                                                   .cancelButtonTitle = "fusion_maxed_skill_skillmat_cancel_button"});
}

}  // namespace corvane
