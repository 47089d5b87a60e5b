#include "ui/StyleSheetHeroes.h"

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "protocol/reward.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/heroes/ScrollVis.h"

namespace corvane {

void StyleSheetHeroes::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("portraits", portraits_);
  bind("wounded", wounded_);
  bind("pieces", pieces_);
  bind("jewels", jewels_);
  bind("reward", reward_);
  bind("player", player_);
  bind("scroll", scroll_);
  bind("fragment", fragment_);
}

void StyleSheetHeroes::BeginScreen() {
  const auto make = [](const char* hero) { return Character::factoryFromHeroString(hero); };
  static constexpr const char* heroes[] = {"knight_fire 5 30 false",       "knight_light 6 60 true 2",
                                           "mothseer_ethereal 4 21 false", "reedbow_nature 3 8 false",
                                           "xpmat_fire 2 1 false",         "skillmat_any 3 1 false"};
  for (std::size_t i = 0; i < portraits_.size() && i < std::size(heroes); ++i)
    portraits_[i]->setCharacter(make(heroes[i]));
  if (portraits_.size() > 3) {
    portraits_[0]->setSelected(true);
    portraits_[2]->setBusy(true);
    portraits_[3]->showSkillUpIcon(true);
  }
  wounded_->setCharacter(make("stoker_fire 5 44 false"));
  wounded_->SetCharacterHealthFraction(0.6f, true);

  const auto hero = make("knight_fire 4 12 false");
  QxReward_RewardDefinition reward;
  reward.heroXPReward = 2500;
  reward.heroXpUpdatedHeroIDs = {hero->uniqueID};
  reward_->setCharacter(hero, reward, true, false);

  static constexpr std::pair<const char*, int> keys[] = {{"power_weapon", 5}, {"armor_helm", 3}};
  for (std::size_t i = 0; i < pieces_.size(); ++i)
    pieces_[i]->setEquipment(i < std::size(keys) ? Equipment::FromEquipmentKey(keys[i].first, keys[i].second)
                                                 : nullptr);
  for (std::size_t i = 0; i < jewels_.size(); ++i)
    jewels_[i]->setJewel(i ? nullptr : Jewel::FromJewelKey("diamond", 5), QxEquipment_JewelType::Amp);
  scroll_->setScroll(CurrencyItem("mystical_scroll", 12, 2));
  fragment_->setScroll(CurrencyItem("shard_kitewing_nature", 40, 0));

  QxAccount_PlayerSummary somebody;
  somebody.accountName = LocalPlayer().AccountName();
  somebody.accountEmblemID = LocalPlayer().AccountEmblemID;
  somebody.accountXP = LocalPlayer().AccountXP();
  player_->setPlayer(&somebody);
}

}  // namespace corvane
