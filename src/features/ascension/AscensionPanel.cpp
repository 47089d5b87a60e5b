#include "features/ascension/AscensionPanel.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/ascension/AscensionCompleteController.h"
#include "features/heroes/BarracksManager.h"
#include "features/heroes/HeroViewer.h"
#include "features/heroes/events.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

bool IsMaterialHero(const Character& hero) {
  const HeroData& kind = hero.EntityData();
  return kind.isXpHero || kind.isSkillHero || kind.isRankHero;
}

// --- ability ---

void AscensionAbilityPanel::Bind(engine::Binding& bind) {
  bind("abilityNameText", abilityNameText_);
  bind("abilityDescText", abilityDescText_);
  bind("abilityImage", abilityImage_, Optional);
}

void AscensionAbilityPanel::SetAscendedHero(const Character& hero) {
  if (!hero.IsAscended) return Logger::Warning("You must set an ascended hero in an AscensionAbilityPanel");
  Object().SetActive(false);
  const auto hint = Split(hero.EntityData().ascendHint, ',');  // "ability,3"
  if (hint.size() < 2 || hint[0] != "ability") return;
  const auto place = ParseInteger<std::size_t>(hint[1]).value_or(0);
  if (place < 1 || place > hero.Abilities.size())
    return Logger::Warning("Invalid ascend hint for hero", Logger::LocalAndRemote, {{"heroXmlName", hero.XmlName()}});
  Object().SetActive(true);
  setAbility(*hero.Abilities[place - 1]);
}

void AscensionAbilityPanel::setAbility(const Ability& ability) {
  NullSafeSetText(abilityNameText_, ability.name());
  NullSafeSetText(abilityDescText_, ability.GetDescription(true, false, false));
  if (!ability.rules().Icon.empty()) SafeSetSpriteAsync(abilityImage_, "atlas-skills", ability.rules().Icon);
}

// --- panel ---

void AscensionPanel::Bind(engine::Binding& bind) {
  bind("ascendsTo", ascendsTo_);
  bind("noAscendText", noAscendText_);
  bind("requirementsText", requirementsText_);
  bind("ascensionEffectDescription", ascensionEffectDescription_, Optional);
  bind("awakenButton", awakenButton_);
  bind("abilityPanel", abilityPanel_);
  bind("heroViewer", heroViewer_);
  bind("materialSlots", materialSlots_);
  bind("ascendedObject", ascendedObject_, Optional);
  bind("notAscendedObject", notAscendedObject_, Optional);
}

void AscensionPanel::OnCreated() {
  ShowMaterials(materialSlots_, {});
  awakenButton_->onClick.Add([this] { RequestAscendHero(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { UpdateButton(); });
  // A sale can end with the day.
  Keep(CommsManager::Instance().AddServerMessageListener<QxQuest_DailyQuestResetMessage>([this](const auto&) {
    if (!isAsking_) setCharacter(currentCharacter_);
  }));
  // If the connection breaks, the answer can be lost. The roster then shows that the hero has ascended.
  Listen<CharacterRosterChangeMessage>([this](const CharacterRosterChangeMessage& change) {
    if (!isAsking_ && change.hero && change.hero == currentCharacter_ && change.hero->IsAscended &&
        awakenButton_->Object().ActiveInTree())
      OnAscended(change.hero->uniqueID);
  });
}

bool AscensionPanel::CanDisplayHero(const Character&) const {
  return Services::Get<BarracksManager>().ViewingLocalPlayer();
}

void AscensionPanel::ParentScreenDidHideDialog() {
  if (currentCharacter_ && currentCharacter_->IsAscendable()) SafeSetActive(heroViewer_, true);
}

void AscensionPanel::setCharacter(std::shared_ptr<Character> shown) {
  PanelBase::setCharacter(shown);
  if (!shown) return;
  const Character& hero = *shown;
  const bool hasForm = hero.IsAscendable();
  SafeSetActive(noAscendText_, !hasForm);
  for (const auto& text : {ascendsTo_, requirementsText_, ascensionEffectDescription_}) SafeSetActive(text, hasForm);
  SafeSetActive(heroViewer_, hasForm);
  SafeSetActive(awakenButton_, hero.CanBeAscended());
  SafeSetActive(notAscendedObject_, !hero.IsAscended);
  SafeSetActive(ascendedObject_, hero.IsAscended);
  SafeSetActive(abilityPanel_, false);
  ShowMaterials(materialSlots_, {});
  if (!hasForm) return;

  NullSafeSetTextFromLoc(requirementsText_, hero.IsAscended ? "ascension_requirements_already_awakened_label"
                                                            : "ascension_requirements_label");
  NullSafeSetTextFromLoc(ascendsTo_, hero.GetName(true));
  if (hero.IsAscended) return ShowForm(shown);

  ShowForm(Character::factoryBaseCharacterWithLevel(
      hero.BaseXMLName, {.stars = hero.Stars, .level = hero.Level(), .rank = hero.Rank, .ascended = true}));
  UpdateButton();
  ShowMaterials(materialSlots_, GetAscensionCost(hero.EntityData().ascensionCostTable, 0));
}

void AscensionPanel::UpdateButton() {
  if (currentCharacter_ && !isAsking_)
    awakenButton_->SetInteractable(currentCharacter_->CanLocalPlayerAffordAscension());
}

void AscensionPanel::ShowForm(const std::shared_ptr<Character>& hero) {
  if (!hero) return;
  heroViewer_->SetHero(hero);
  abilityPanel_->SetAscendedHero(*hero);
}

// --- request ---

void AscensionPanel::RequestAscendHero() {
  if (!currentCharacter_) return;
  awakenButton_->SetInteractable(false);
  isAsking_ = true;
  QxHero_AscendStatRequest request;  // without a stat, the hero itself ascends
  request.heroId = currentCharacter_->uniqueID;
  const QxGukey id = request.heroId;
  CommsManager::Instance().Request(std::move(request), {},
                                   Bound(this, [this, id](ResponseResult result, QxHero_AscendStatResponse* response) {
                                     isAsking_ = false;
                                     UpdateButton();
                                     const auto hero = LocalPlayer().getHeroByID(id);
                                     if ((response && response->success) || (hero && hero->IsAscended))
                                       return OnAscended(id);
                                     TellFailure(result, response, "ascension_error_message");
                                   }));
}

void AscensionPanel::OnAscended(const QxGukey& heroID) {
  const auto hero = LocalPlayer().getHeroByID(heroID, true);
  if (!hero) return;
  setCharacter(hero);
  EventManager::Fire(HeroAscendedMessage());
  if (!hero->EntityData().isXpHero && LocalPlayer().AccountLevel() >= 3 &&
      hero->Stars >= GameData::Current().gameDefs.Get<std::int32_t>("chatEvent_ascensionStarsThreshold"))
    EventManager::Fire(HeroNews(HeroNews::Kind::Ascended, hero));
  if (!IsMaterialHero(*hero)) ShowAscendedHero(hero);
}

}  // namespace corvane
