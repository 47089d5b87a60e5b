#pragma once

#include "features/fusion/FusionState.h"

namespace corvane {

/// Nobody grows yet: a tap chooses who will.
class FusionState_Empty final : public FusionState {
 public:
  using FusionState::FusionState;
  FusionStateEnum state() const override { return FusionStateEnum::Empty; }
  void toggleMaterialCharacter(const Hero&, bool) override {}

 private:
  void EnterState() override;
  void SendRequest() override {}
  bool IsShownButBusy(const Character& hero) const override;
};

/// Up to six heroes teach another one what they know.
class FusionState_Training : public FusionState {
 public:
  using FusionState::FusionState;
  FusionStateEnum state() const override { return FusionStateEnum::Training; }
  void toggleMaterialCharacter(const Hero& hero, bool selected) override;

 protected:
  /// Where one hero is enough, and more are welcome.
  void ShowSlots(std::int32_t count);
  void ShowPrice(const char* textKey);
  /// The target is far enough for rank experience, and has room for it.
  bool TakesRankXp() const;
  bool Eligible() const override;
  std::int64_t GetCost() const override;
  void EnterState() override;
  void SendRequest() override;
  bool IsShownButBusy(const Character& hero) const override;

 private:
  std::int32_t skillsLeft_ = 0;
  std::int32_t skillMatsSelected_ = 0;
};

/// The same with heroes who give rank experience.
class FusionState_RankXpUp final : public FusionState_Training {
 public:
  using FusionState_Training::FusionState_Training;
  FusionStateEnum state() const override { return FusionStateEnum::RankXpUp; }

 private:
  bool IsShownButBusy(const Character& hero) const override;
  std::optional<Progress> GetProgress() const override;
};

/// Relatives and scholars improve the abilities of a hero who has learnt all else.
class FusionState_SkillUp final : public FusionState_Training {
 public:
  using FusionState_Training::FusionState_Training;
  FusionStateEnum state() const override { return FusionStateEnum::SkillUp; }
  void toggleMaterialCharacter(const Hero& hero, bool selected) override;

 private:
  void EnterState() override;
  bool IsShownButBusy(const Character& hero) const override;
};

/// As many heroes of its own stars as it has, for one star more.
class FusionState_Evolve final : public FusionState {
 public:
  using FusionState::FusionState;
  FusionStateEnum state() const override { return FusionStateEnum::Evolution; }

 private:
  void EnterState() override;
  bool Eligible() const override;
  void OnIneligibleClick() override;
  bool ExplainsWhatIsMissing() const override { return true; }
  void SendRequest() override;
  std::int64_t GetCost() const override;
  bool IsShownButBusy(const Character& hero) const override;
  std::optional<Progress> GetProgress() const override { return std::nullopt; }
};

/// Of the rank that the hero has.
std::pair<float, std::string> RankProgress(const Character& hero, std::int64_t addedRankXP);

}  // namespace corvane
