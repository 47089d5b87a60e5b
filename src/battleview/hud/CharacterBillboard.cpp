#include "battleview/hud/CharacterBillboard.h"

#include <cmath>

#include "assets/SpriteLoaderManager.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectIcon.h"
#include "battle/effects/EffectTypeAttribute.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterXML.h"
#include "battleview/stage/SpawnController.h"
#include "engine/space/SpaceView.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "foundation/Numbers.h"
#include "ui/controls/ColorHexManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr float burndownSpeed = 0.15f;  // fraction of the bar per second; slow enough to see the damage
constexpr float roomAbove = 190;        // in canvas units

}  // namespace

// --- effects ---

void EffectSprite::Bind(engine::Binding& bind) {
  bind("icon", icon_);
  bind("outline", outline_, engine::Need::Optional);
  bind("durationText", durationText_, engine::Need::Optional);
  bind("iconEffects", iconEffects_, engine::Need::Optional);
}

void EffectSprite::setEffect(const EffectIcon* effect) {
  Object().SetActive(effect);
  if (!effect) return;
  SafeSetSpriteAsync(icon_, "atlas-combat", effect->icon);
  SafeSetActive(outline_, effect->critical);
  NullSafeSetText(durationText_, effect->iconValue);
  if (!iconEffects_) return;
  const std::string& wanted = CombatEffect::AttributeOf(effect->type).iconEffect;
  for (engine::SceneObject* iconEffect : iconEffects_->Children()) iconEffect->SetActive(iconEffect->Name() == wanted);
}

// --- units ---

void CharacterBillboard::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("mainPanel", mainPanel_, Optional);
  bind("healthBarSlider", healthBar_);
  bind("healthBarBurndownSlider", burndownBar_, Optional);
  bind("healthBarDamageSlider", blockedBar_, Optional);
  bind("initBarSlider", initBar_, Optional);
  bind("factorImage", factorImage_, Optional);
  bind("rankImage", rankImage_, Optional);
  bind("highlightImage", highlightImage_, Optional);
  bind("arrow", arrow_, Optional);
  bind("levelText", levelText_, Optional);
  bind("attackOrderText", attackOrderText_, Optional);
  bind("healthText", healthText_, Optional);
  bind("nameText", nameText_, Optional);
  bind("debugText", debugText_, Optional);
  bind("effectSprites", effectSprites_, Optional);
  bind.Value("is3dPos", is3dPos_, true);
  bind.Value("enemyColor", enemyColor_);
}

void CharacterBillboard::OnCreated() { ownColor_ = healthBar_->GetColor(); }

void CharacterBillboard::setSpawner(CharacterSpawnController* spawner) {
  spawner_ = spawner;
  character_ = spawner ? spawner->character : nullptr;
  if (!character_) return;
  effectsVersion_ = ~0u;
  attackOrder_ = shownHP_ = -1;
  initiative_ = 0;
  burndown_ = 0;  // earlier injuries are not animated
  setHighlight(false);
  setArrow(ArrowType::None);
  NullSafeSetText(levelText_, std::to_string(character_->Level()));
  if (const auto hero = std::dynamic_pointer_cast<Character>(character_))
    NullSafeSetText(nameText_, hero->LocalizedName());
  // The bars of bosses have their own colour.
  healthBar_->SetColor(is3dPos_ && character_->teamType == TeamType::Opponent ? enemyColor_ : ownColor_);
  if (factorImage_) factorImage_->SetColor(ColorHexManager::ColorFromElement(character_->Element));
  SafeSetActive(rankImage_, character_->Rank > 1);
  if (character_->Rank > 1) SafeSetSpriteAsync(rankImage_, "shared-dynamic", "rank" + std::to_string(character_->Rank));
  tick(0, 1);
}

void CharacterBillboard::setHighlight(bool shown) {
  SafeSetActive(highlightImage_, shown);
  if (shown && is3dPos_) Object().SetAsLastSibling();  // in front of the other billboards
}

void CharacterBillboard::setArrow(ArrowType type) {
  if (!arrow_) return;
  const bool hidden = type == ArrowType::None || (character_ && character_->xml && !character_->xml->BillboardArrow);
  arrow_->Object().SetActive(!hidden);
  constexpr engine::Color colors[] = {{90, 230, 90, 255}, {255, 220, 70, 255}, {255, 90, 80, 255}, {}};
  arrow_->SetColor(colors[static_cast<std::size_t>(type)]);
}

bool CharacterBillboard::HasArrow() const { return arrow_ && arrow_->Object().ActiveSelf(); }

void CharacterBillboard::tick(float seconds, float speed) {
  if (!character_ || !spawner_) return;
  if (is3dPos_) syncPosition();  // texts and arrows use its position
  // The bars of bosses stay visible after their death.
  const bool isDown = character_->Dead || character_->HP() <= 0;
  const bool shown = is3dPos_ ? !isDown && !character_->IsBoss : true;
  SafeSetActive(mainPanel_, shown);
  if (!shown) return;
  burndown_ = std::max(burndown_ - burndownSpeed * seconds, 0.0f);
  ShowHealth();
  ShowTurn(seconds, speed);
  ShowEffects();
  SafeSetActive(debugText_, showsStats);
  if (showsStats) ShowStats();
}

void CharacterBillboard::ShowStats() {
  const auto stat = [this](StatType type) { return static_cast<double>(character_->getStatValue(type)); };
  using enum StatType;
  constexpr const char* lines =
      "{0}\nhp: {1:N0} / {2:N0}\npower: {3:N0}\narmor: {4:N0}\naim: {5:N2}\ndodge: {6:N2}\nspeed: {7:N0}\ninit: {8:N1}";
  NullSafeSetText(debugText_, Culture::Invariant().Format(
                                  lines, {character_->BaseXMLName, stat(CurrentHP), stat(HP), stat(Power), stat(Armor),
                                          stat(Aim), stat(Dodge), stat(Speed), stat(Initiative)}));
}

void CharacterBillboard::ShowHealth() {
  // Health blocked by effects is shown at the end of the bar.
  const float blocked = spawner_->blockedHP;
  const float most = std::max(character_->getStatValue(StatType::HP) + blocked, 1.0f);
  const float part = std::clamp(character_->HP() / most, 0.0f, 1.0f);
  burndown_ = std::max(burndown_, part);
  healthBar_->SetFillAmount(part);
  if (burndownBar_) burndownBar_->SetFillAmount(burndown_);
  if (blockedBar_) blockedBar_->SetFillAmount(blocked / most);
  const std::int32_t hp = TruncateToInt32(std::ceil(character_->HP()));
  if (std::exchange(shownHP_, hp) != hp) NullSafeSetText(healthText_, Culture::Current().Format("{0:N0}", {hp}));
}

void CharacterBillboard::ShowTurn(float seconds, float speed) {
  const float full = MissionInstance::TURN_GO_THRESHOLD;
  const float wanted = std::clamp(character_->getStatValue(StatType::Initiative) / full, 0.0f, 1.0f);
  initiative_ = std::abs(initiative_ - wanted) <= 0.01f
                    ? wanted
                    : initiative_ + (wanted - initiative_) * std::min(speed * seconds * 4, 1.0f);
  if (initBar_) initBar_->SetFillAmount(initiative_);
  const std::int32_t order = TruncateToInt32(character_->getStatValue(StatType::AttackOrder));
  if (std::exchange(attackOrder_, order) != order)
    NullSafeSetText(attackOrderText_, order >= 1 && order <= 99 ? std::to_string(order) : "");
}

void CharacterBillboard::ShowEffects() {
  if (std::exchange(effectsVersion_, spawner_->effectsVersion) == spawner_->effectsVersion) return;
  auto slot = effectSprites_.begin();
  for (const EffectIcon& effect : spawner_->effects)
    if (slot != effectSprites_.end() && !effect.icon.empty()) (*slot++)->setEffect(&effect);
  for (; slot != effectSprites_.end(); ++slot) (*slot)->setEffect(nullptr);
}

void CharacterBillboard::syncPosition() {
  const engine::SpaceView* view = engine::SpaceView::Of(spawner_->Object());
  const engine::Camera* camera = view ? view->ShownCamera() : nullptr;
  const engine::Canvas* canvas = engine::Canvas::Of(Object());
  if (!camera || !canvas) return;
  // Figures are drawn upright, with the scale at their feet.
  const engine::Projection look = camera->Look();
  const engine::Vec3 feet = look.ToPicture(spawner_->BillboardPoint());
  const float top = feet.y + spawner_->BillboardHeight() * look.HeightOfUnit(feet.z);
  const engine::Vec2 size = camera->PixelSize();
  // Leave room for arrows and texts above tall figures.
  const float highest = size.y - canvas->ToPixels({0, roomAbove}).y;
  Object().SetPosition(canvas->FromPixels({std::round(feet.x * size.x), std::round(std::min(top * size.y, highest))}));
}

}  // namespace corvane
