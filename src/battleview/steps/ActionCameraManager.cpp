#include "battleview/steps/ActionCameraManager.h"

#include <deque>

#include "battle/show/AnimationSequenceController.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "engine/Driver.h"
#include "engine/space/Camera.h"

namespace corvane {
namespace {

constexpr float longestWait = 3;  // seconds to wait for an event

struct Moment {
  enum class Kind : std::uint8_t { Dilate, Event, Time };
  Kind kind;
  float seconds;             // maximum duration
  std::string_view event{};  // event that ends it earlier
  float scale = 1;           // time scale
};
constexpr std::string_view kindNames[] = {"CameraSequenceEvent_DilateTime", "CameraSequenceEvent_WaitForAnimationEvent",
                                          "CameraSequenceEvent_WaitForTime"};
constexpr Moment Dilate(float scale, float seconds) { return {Moment::Kind::Dilate, seconds, {}, scale}; }
constexpr Moment WaitFor(std::string_view event) { return {Moment::Kind::Event, longestWait, event}; }
constexpr Moment Wait(float seconds) { return {Moment::Kind::Time, seconds}; }

struct ShotData {
  std::string_view name;
  std::string_view camera;
  enum class At : std::uint8_t { Attacker, TargetFacing, Stage } at;
  std::vector<Moment> moments;
};

const std::vector<ShotData>& Shots() {
  using enum ShotData::At;
  static const std::vector<ShotData> shots{
      {"ranged1", "forwardFace", Attacker, {Dilate(0.8f, 0.333f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"ranged2", "forwardFace", Attacker, {Dilate(0.8f, 0), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"quickmelee1", "melee", TargetFacing, {Dilate(0.7f, 0.3f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"melee1", "melee", TargetFacing, {Dilate(0.7f, 0.8f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"pistoleer_custom", "pistoleer_3a", Attacker, {Dilate(0.7f, 0.2f), WaitFor("cameraFlip")}},
      {"pistoleer_2a", "pistoleer_2a", Attacker, {Dilate(0.6f, 0.2f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"monk_custom", "monk_3a", Attacker, {Dilate(0.9f, 0), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"roland_custom", "roland_4a", Attacker, {Dilate(0.7f, 0.8f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"roland_tutorial",
       "roland_tutorial",
       Attacker,
       {WaitFor("slowStart"), Dilate(0.2f, 0.1f), WaitFor("slowEnd"), Dilate(0.8f, 0.4f)}},
      {"roland_a1_tutorial",
       "roland_a1_tutorial",
       Attacker,
       {WaitFor("slowStart"), Dilate(0.4f, 0.1f), WaitFor("slowEnd"), Dilate(0.8f, 0.4f), WaitFor("cameraFlip")}},
      {"roland_a2_tutorial",
       "roland_a2_tutorial",
       Attacker,
       {WaitFor("slowStart"), Dilate(0.4f, 0.4f), WaitFor("slowEnd"), Dilate(1, 0.4f), WaitFor("cameraFlip")}},
      {"minotaur_tutorial", "minotaur_tutorial", Attacker, {WaitFor("cameraFlip")}},
      {"minotaur_a2_tutorial",
       "minotaur_a2_tutorial",
       Attacker,
       {WaitFor("slowStart"), Dilate(0.8f, 0.2f), WaitFor("slowEnd"), Dilate(1, 0.1f), WaitFor("cameraFlip")}},
      {"zoom", "zoom", Stage, {Wait(1.5f)}},
      {"dragon", "dragon", Attacker, {Dilate(0.7f, 0.8f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"riftcaller_a3", "riftcaller_a3", Attacker, {Dilate(0.7f, 0.8f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"archer_aoe", "archer_aoe", Attacker, {Dilate(0.5f, 0.3f), WaitFor("cameraFlip"), Dilate(1, 0.1f)}},
      {"samurai_cat_a3",
       "samurai_cat_a3",
       Attacker,
       {Dilate(0.45f, 0.3f), Wait(0.3f), Dilate(0.01f, 0.1f), Dilate(1, 0.4f), WaitFor("cameraFlip"),
        Dilate(1, 0.1f)}}};
  return shots;
}

}  // namespace

// --- cameras ---

void ActionCameraAdapter::Bind(engine::Binding& bind) {
  bind("from", from_);
  bind("to", to_);
  bind("camera", camera_);
  bind.Value("seconds", seconds_, 1);
  bind.Value("pitch", pitch_);
  bind.Value("fieldOfView", fieldOfView_, {40, 40});
}

void ActionCameraAdapter::OnCreated() { Object().GetOrAdd<engine::Spot>(); }

/// The first picture must already be correct, before the first step.
void ActionCameraAdapter::OnEnabled() {
  age_ = 0;
  Go(0);
}

void ActionCameraAdapter::OnStep() { Go(static_cast<float>(engine::Driver::Current().DeltaTime())); }

void ActionCameraAdapter::Go(float seconds) {
  age_ += seconds;
  const float part = seconds_ > 0 ? std::min(age_ / seconds_, 1.0f) : 1;
  const float way = part * part * (3 - 2 * part);
  auto& spot = camera_->Object().GetOrAdd<engine::Spot>();
  spot.position = from_->position + (to_->position - from_->position) * way;
  spot.yaw = engine::Lerp(from_->yaw, to_->yaw, way);
  // A larger field of view would mostly add sky, so look down a little more.
  camera_->pitch = engine::Lerp(pitch_.x, pitch_.y, way) + widening_ / 4;
  camera_->fieldOfView = engine::Lerp(fieldOfView_.x, fieldOfView_.y, way) + widening_;
}

void ActionCameraAdapter::PlaceAt(const engine::Spot& figure, bool matchFacing) {
  auto& spot = Object().GetOrAdd<engine::Spot>();
  spot.SetWorldPosition(figure.WorldPosition());
  spot.SetWorldYaw(matchFacing ? figure.WorldYaw() : 0);
  widening_ = 0;
}

bool ActionCameraAdapter::WillSee(engine::Vec3 feet) {
  constexpr float halfFigure = 1;
  Go(seconds_);
  const engine::Projection look = camera_->Look();
  const float middle = look.ToPicture(feet).x;
  const float side = std::abs(look.ToPicture(feet + look.right * halfFigure).x - middle);
  age_ = 0;
  Go(0);
  return middle - side > 0 && middle + side < 1;
}

void ActionCameraAdapter::MakeRoomFor(engine::Vec3 attacker, engine::Vec3 target) {
  constexpr float step = 0.25f, degree = 1;
  constexpr int mostSteps = 100;
  auto& spot = Object().GetOrAdd<engine::Spot>();
  const engine::Vec3 aside{target.x > attacker.x ? step : -step, 0, 0};
  for (int i = 0; i < mostSteps && !WillSee(target); ++i) {
    const engine::Vec3 before = spot.WorldPosition();
    spot.SetWorldPosition(before + aside);
    if (WillSee(attacker)) continue;
    spot.SetWorldPosition(before);
    widening_ += degree;
  }
}

// --- shots ---

class ActionCameraManager::Shot final : public CameraSequence {
 public:
  Shot(ActionCameraManager& cameras, const ShotData* data, const QxGukey& attacker, const QxGukey& target,
       std::span<const QxGukey> others)
      : cameras_(cameras), units_{attacker, target} {
    units_.insert(units_.end(), others.begin(), others.end());
    if (!data) return;
    moments_.assign(data->moments.begin(), data->moments.end());
    if (data->at == ShotData::At::Attacker) cameras.PlaceOnCharacter(data->camera, attacker, false);
    if (data->at == ShotData::At::TargetFacing) cameras.PlaceOnCharacter(data->camera, target, true);
    cameras.activateCamera(data->camera);
    const CharacterSpawnController *from = PlaceOf(attacker), *to = PlaceOf(target);
    if (data->at == ShotData::At::Attacker && cameras.current_ && from && to)
      cameras.current_->MakeRoomFor(from->rootPos(), to->rootPos());
    ShowUnits();
    isOn_ = true;
  }

  bool complete() const override { return complete_; }

  void Tick(float seconds) {
    if (moments_.empty()) {
      Trace({"CameraSequence no events, completing"});
      return Close();
    }
    const Moment& moment = moments_.front();
    if (elapsed_ == 0) {
      Trace({"CameraSequence starting event ", NameOf(moment)});
      before_ = engine::Driver::Current().TimeScale();
    }
    elapsed_ += seconds;
    if (moment.kind == Moment::Kind::Dilate) {
      const float part = moment.seconds > 0 ? std::min(elapsed_ / moment.seconds, 1.0f) : 1;
      engine::Driver::Current().SetTimeScale(engine::Lerp(before_, moment.scale, part));
    }
    if (elapsed_ >= moment.seconds) Next();
  }

  void Hear(std::string_view event) {
    if (moments_.empty() || moments_.front().kind != Moment::Kind::Event) return;
    Trace({"CameraSequenceEvent_WaitForAnimationEvent event ", event, " ", moments_.front().event});
    if (moments_.front().event == event) Next();
  }

  /// Restores time, layers and camera.
  void Close() {
    if (std::exchange(complete_, true) || !isOn_) return;
    Trace({"CameraSequenceEvent_RevertToMainCam start"});
    engine::Driver::Current().SetTimeScale(1);
    cameras_.activateCamera({});
    for (const QxGukey& unit : units_)
      if (CharacterSpawnController* place = PlaceOf(unit)) place->Object().SetLayer(engine::Layers::Rift, true);
  }

 private:
  static constexpr auto Trace = AnimationSequenceController::Trace;
  static std::string_view NameOf(const Moment& moment) { return kindNames[static_cast<std::size_t>(moment.kind)]; }
  void Next() {
    Trace({"CameraSequence completing event ", NameOf(moments_.front())});
    moments_.pop_front();
    elapsed_ = 0;
  }
  static CharacterSpawnController* PlaceOf(const QxGukey& unit) {
    const auto* screen = BaseMissionVisualizer::GetCurrentVisualizer();
    return screen ? screen->GetSpawnControllerForCharacter(unit) : nullptr;
  }
  /// Shows the main units, and other units that fit into the picture.
  void ShowUnits() const {
    for (std::size_t i = 0; i < units_.size(); ++i) {
      CharacterSpawnController* place = PlaceOf(units_[i]);
      const bool isMain = i < 2 || units_[i] == units_[0] || units_[i] == units_[1];
      if (place && (isMain || !cameras_.current_ || cameras_.current_->WillSee(place->rootPos())))
        place->Object().SetLayer(engine::Layers::ActionCameraHidden, true);
    }
  }

  ActionCameraManager& cameras_;
  std::vector<QxGukey> units_;
  std::deque<Moment> moments_;
  float elapsed_ = 0, before_ = 1;
  bool isOn_ = false, complete_ = false;
};

// --- manager ---

void ActionCameraManager::Bind(engine::Binding&) {}

void ActionCameraManager::OnCreated() {
  Object().ForEachInChildren<ActionCameraAdapter>([this](ActionCameraAdapter& camera) {
    cameras_[camera.Ident()] = &camera;
    camera.Object().SetActive(false);
  });
  Listen<AnimationEventFired>([this](const auto& event) {
    AnimationSequenceController::Trace({"OnAnimationEventFired ", shot_ ? "CameraSequence" : "", " ", event.evt});
    if (const auto shot = shot_) shot->Hear(event.evt);
  });
}

void ActionCameraManager::OnDestroyed() {
  if (shot_) engine::Driver::Current().SetTimeScale(1);
}

void ActionCameraManager::OnStep() {
  const auto shot = shot_;
  if (!shot) return;
  const auto* screen = BaseMissionVisualizer::GetCurrentVisualizer();
  shot->Tick(static_cast<float>(engine::Driver::Current().DeltaTime()) * (screen ? screen->Speed() : 1));
  if (shot->complete() && shot_ == shot) shot_ = nullptr;
}

std::shared_ptr<const CameraSequence> ActionCameraManager::playSequence(const QxGukey& attacker, const QxGukey& target,
                                                                        std::span<const QxGukey> otherTargets,
                                                                        std::string_view name) {
  if (shot_) shot_->Close();
  const auto data = std::ranges::find(Shots(), name, &ShotData::name);
  shot_ = std::make_shared<Shot>(*this, data == Shots().end() ? nullptr : &*data, attacker, target, otherTargets);
  return shot_;
}

bool ActionCameraManager::HasFollowed(const CameraSequence* shot) const { return shot_ && shot_.get() != shot; }

void ActionCameraManager::PlaceOnCharacter(std::string_view ident, const QxGukey& unit, bool matchFacing) {
  const auto* screen = BaseMissionVisualizer::GetCurrentVisualizer();
  const CharacterSpawnController* spawner = screen ? screen->GetSpawnControllerForCharacter(unit) : nullptr;
  const auto camera = cameras_.find(ident);
  if (spawner && camera != cameras_.end() && camera->second) camera->second->PlaceAt(spawner->Spot(), matchFacing);
}

void ActionCameraManager::activateCamera(std::string_view ident) {
  if (current_) current_->Object().SetActive(false);
  const auto camera = cameras_.find(ident);
  current_ = camera == cameras_.end() ? nullptr : camera->second;
  if (current_) current_->Object().SetActive(true);
}

}  // namespace corvane
