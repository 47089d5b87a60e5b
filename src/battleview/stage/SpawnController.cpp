/*
 * Places a unit's figure on the stage and keeps what belongs to it: the model's bundle, its
 * animation controller, effects and idle timer. setCharacter clears the former figure, waits for
 * the model, then builds and equips the new one. Until then, and after a cleanup, the queries for
 * locators and billboards fall back to the spawn point. setup records the resting place in world
 * space, and must run again whenever the point gets another parent, as AttachTo and Dismount do.
 */
#include "battleview/stage/SpawnController.h"

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterXML.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/FXAdapter.h"
#include "battleview/steps/RunningStep.h"
#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/space/Camera.h"
#include "engine/space/Puppet.h"
#include "engine/templates/Template.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

constexpr std::pair<WorldPointType, std::string_view> worldPointTypeNames[] = {
    {WorldPointType::PlayerTeam, "PlayerTeam"},
    {WorldPointType::OpponentTeam, "OpponentTeam"},
    {WorldPointType::StageCenter, "StageCenter"},
    {WorldPointType::RunReference, "RunReference"}};

constexpr std::pair<TeamType, std::string_view> sides[] = {{TeamType::Player, "Player"},
                                                           {TeamType::Opponent, "Opponent"}};

using Model = std::shared_ptr<const engine::Template>;

}  // namespace

void SpawnController::setup() {
  spot_ = &Object().GetOrAdd<engine::Spot>();
  rootPos_ = spot_->WorldPosition();
  rootYaw_ = spot_->WorldYaw();
}

void WorldPointSpawnController::Bind(engine::Binding& bind) {
  bind.Value("worldPointType", worldPointType, worldPointType, worldPointTypeNames);
}

CharacterSpawnController::CharacterSpawnController() = default;
CharacterSpawnController::~CharacterSpawnController() = default;

void CharacterSpawnController::Bind(engine::Binding& bind) {
  bind.Value("team", team, team, sides);
  bind.Value("placementOrder", placementOrder, placementOrder);
}

void CharacterSpawnController::setup() {
  SpawnController::setup();
  for (const char* circle : {"SelectionCircle", "TargetCircle"})
    if (engine::SceneObject* object = Object().Find(circle)) object->SetActive(false);
}

void CharacterSpawnController::OnDestroyed() { CleanUpCharacterGo(); }

// Releases in the reverse order of setCharacter: effects, then the figure, then the bundle with
// its model. bundle_ is emptied afterwards, so a repeated call does not unload it twice.
void CharacterSpawnController::CleanUpCharacterGo() {
  persistentEffects_.clear();
  if (figure_) figure_->Destroy();
  controller_ = nullptr;
  if (!bundle_.empty())
    if (auto* bundles = Services::Find<AssetBundleManager>()) bundles->UnloadAssetBundle(bundle_);
  bundle_.clear();
}

engine::Routine CharacterSpawnController::setCharacter(std::shared_ptr<BattleEntity> unit) {
  character = std::move(unit);
  effects.clear();
  lastEffectUpdate = -1;
  CleanUpCharacterGo();
  const std::string name = character->Bundle();
  // Stored before the wait, so a cleanup during loading finds the bundle too.
  bundle_ = character->BundleParent();
  const Loaded<Model> model = co_await Assets::Load<Model>(bundle_, name).Arrived();
  if (!model)
    Logger::Error("Bad bundle listed in character", Logger::LocalAndRemote,
                  {{"character", character->XmlName()}, {"bundle", name}});
  // Without a model, the "Figure" template stands in, so the steps below have an object to work
  // on.
  figure_ = model ? &engine::Templates::Build(*model.asset, &Object()) : &engine::Templates::Build("Figure", &Object());
  auto& spot = figure_->GetOrAdd<engine::Spot>();
  spot.scale *= character->VisualScale;
  figure_->SetActive(true);
  figure_->SetLayer(engine::Layers::Rift, true);
  controller_ = &figure_->Add<CharacterAnimationController>();
  controller_->setup(character);
  controller_->setCircles(Object().Find("SelectionCircle"), Object().Find("TargetCircle"));
  fxAdapters.clear();
  figure_->ForEachInChildren<FXAdapter>([this](FXAdapter& adapter) {
    adapter.init(*this);
    fxAdapters.emplace_back(&adapter);
  });
  ShowPersistentEffects();
  // A unit can arrive already dead; its figure must then show this from the start.
  if (character->Dead || character->HP() <= 0) controller_->setKilled(true);
}

/// Effects without an end, which belong to the figure.
void CharacterSpawnController::ShowPersistentEffects() {
  BaseMissionVisualizer* screen = BaseMissionVisualizer::GetCurrentVisualizer();
  if (!screen || !character->xml) return;
  for (const auto& block : character->xml->PersistentVFX) {
    const auto step = factoryFromData(character->uniqueID, character->uniqueID, *block);
    if (!step) continue;
    if (RunningStepPtr effect = MakeEffectStep(*step, *screen)) {
      effect->Act();
      persistentEffects_.push_back(std::move(effect));
    }
  }
}

engine::Vec3 CharacterSpawnController::LocatorPoint(Locator locator) const {
  const engine::Puppet* puppet = controller_ ? controller_->Puppet() : nullptr;
  return puppet ? puppet->LocatorPoint(convertToString(locator, locatorMembers)) : Spot().WorldPosition();
}

engine::SceneObject& CharacterSpawnController::LocatorObject(Locator locator) const {
  engine::Puppet* puppet = controller_ ? controller_->Puppet() : nullptr;
  return puppet ? puppet->LocatorObject(convertToString(locator, locatorMembers)) : Object();
}

float CharacterSpawnController::vfxScale() const {
  return character && character->xml ? character->xml->VFXScale.y : 1;
}

void CharacterSpawnController::AttachTo(const CharacterSpawnController& parent, Locator locator) {
  // Refuses a parent that hangs below this object, which would make a loop in the hierarchy.
  if (parent.Object().IsInside(Object())) return;
  const float yaw = Spot().WorldYaw(), scale = Spot().WorldScale();
  // Kept only on the first mount: a move from one parent to another must not overwrite the place
  // on the ground.
  if (!ground_.parent) ground_ = {Object().Parent(), Spot().position, Spot().yaw, Spot().scale};
  Object().SetParent(&parent.LocatorObject(locator));
  Spot().position = {};
  // Keeps the size in the world. If it was 1 and becomes 2 under the new parent, the local scale
  // is halved. The lower bound prevents a division by zero.
  Spot().scale *= scale / std::max(Spot().WorldScale(), 0.01f);
  Spot().SetWorldYaw(yaw);
  SpawnController::setup();  // the figure returns there after attacks
}

void CharacterSpawnController::Dismount() {
  if (!ground_.parent) return;
  // Read before the parent changes, because the jump starts where the unit was carried.
  const engine::Vec3 from = Spot().WorldPosition();
  Object().SetParent(ground_.parent.Get());
  Spot().position = ground_.position;
  Spot().yaw = ground_.yaw;
  Spot().scale = ground_.scale;
  ground_.parent = nullptr;
  // Must precede JumpDown, which heads for rootPos().
  SpawnController::setup();
  Run(JumpDown(from));
}

engine::Routine CharacterSpawnController::JumpDown(engine::Vec3 from) {
  constexpr float seconds = 0.3f;
  for (float passed = 0; passed < seconds; passed += static_cast<float>(engine::Driver::Current().DeltaTime())) {
    const float part = passed / seconds;
    engine::Vec3 way = from + (rootPos() - from) * part;
    // Adds an arc that is zero at both ends and highest halfway, at 0.25.
    way.y += part * (1 - part);
    Spot().SetWorldPosition(way);
    co_await engine::NextFrame();
  }
  // The loop ends before part reaches 1, so the exact landing is set here.
  Spot().SetWorldPosition(rootPos());
}

const engine::Spot& CharacterSpawnController::FigureSpot() const {
  return figure_ ? *figure_->Get<engine::Spot>() : Spot();
}

static Locator BillboardLocator(const BattleEntity* unit) {
  return unit && unit->xml ? unit->xml->BillboardLocator : Locator::none;
}

engine::Vec3 CharacterSpawnController::BillboardPoint() const {
  const Locator locator = BillboardLocator(character.get());
  return locator == Locator::none ? FigureSpot().WorldPosition() : LocatorPoint(locator);
}

float CharacterSpawnController::BillboardHeight() const {
  const engine::Puppet* puppet = controller_ ? controller_->Puppet() : nullptr;
  const bool fromFeet = BillboardLocator(character.get()) == Locator::none;
  // A billboard without a locator is measured from the feet: with a height of 2, an offset of 0.5
  // and a scale of 1.2, the result is 3. With a locator, only the offset is scaled.
  const float height = !fromFeet ? 0 : puppet && puppet->Rig() ? puppet->Rig()->height : 2;
  const float offset = character && character->xml ? character->xml->BillboardOffset : 0;
  return (height + offset) * FigureSpot().WorldScale();
}

void CharacterSpawnController::playAnimation(std::string_view name, float speed) {
  const GameData& data = GameData::Current();
  const std::int32_t least = data.gameDefs.GetOr("idle_time_min", 5), most = data.gameDefs.GetOr("idle_time_max", 10);
  // Not the battle's random source, because the display must not influence it.
  const auto frame = static_cast<std::int32_t>(engine::Driver::Current().Frame() % 1000);
  // Every call restarts the idle wait. With limits 5 and 10, placementOrder 2 and frame 123, it is
  // 10 + 137 % 5 = 12 seconds, or 30 for an opponent. The maximum with 1 avoids a modulo by zero
  // if the limits are equal.
  idleTimeLeft_ = static_cast<float>(2 * least + (placementOrder * 7 + frame) % std::max(most - least, 1));
  if (team == TeamType::Opponent) idleTimeLeft_ *= 2.5f;
  // These keep their normal pace whatever speed the caller asks for.
  if (name == "idle" || name == "celebrate" || name == "fidget") speed = 1;
  if (controller_) controller_->playAnimation(name, speed);
}

void CharacterSpawnController::setStunned(bool isStunned) {
  if (controller_) controller_->setStunned(isStunned);
}

// Subtracts one frame's time, so it must be called once per frame. After it returns true, the next
// time is 5 seconds later unless playAnimation sets a new wait.
bool CharacterSpawnController::checkIdle() {
  idleTimeLeft_ -= static_cast<float>(engine::Driver::Current().DeltaTime());
  if (idleTimeLeft_ > 0) return false;
  idleTimeLeft_ = 5;
  return true;
}

}  // namespace corvane
