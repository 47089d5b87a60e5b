#pragma once

#include "features/fusion/FusionState.h"

namespace corvane {

/// No hero is selected. A tap chooses the one to improve.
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

/// Uses up to six heroes to give experience to another one.
class FusionState_Training : public FusionState {
 public:
  using FusionState::FusionState;
  FusionStateEnum state() const override { return FusionStateEnum::Training; }
  void toggleMaterialCharacter(const Hero& hero, bool selected) override;
  void ShowPrice() const override;

 protected:
  /// Shows this many slots. One hero is enough to start.
  void ShowSlots(std::int32_t count);
  virtual std::string ButtonText() const { return "fusion_powerup_button"; }
  /// Returns true if the target can get rank experience now.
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

/// Training with heroes that give rank experience.
class FusionState_RankXpUp final : public FusionState_Training {
 public:
  using FusionState_Training::FusionState_Training;
  FusionStateEnum state() const override { return FusionStateEnum::RankXpUp; }

 private:
  bool IsShownButBusy(const Character& hero) const override;
  std::optional<Progress> GetProgress() const override;
};

/// Improves the abilities of a fully trained hero with relatives or special heroes.
class FusionState_SkillUp final : public FusionState_Training {
 public:
  using FusionState_Training::FusionState_Training;
  FusionStateEnum state() const override { return FusionStateEnum::SkillUp; }
  void toggleMaterialCharacter(const Hero& hero, bool selected) override;

 private:
  std::string ButtonText() const override { return "fusion_train_button"; }
  void EnterState() override;
  bool IsShownButBusy(const Character& hero) const override;
};

/// Adds a star to a hero. Needs as many heroes of the same stars as the hero has stars.
class FusionState_Evolve final : public FusionState {
 public:
  using FusionState::FusionState;
  FusionStateEnum state() const override { return FusionStateEnum::Evolution; }
  void ShowPrice() const override;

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

/// Returns the progress in the hero's current rank, as a fraction and a text.
std::pair<float, std::string> RankProgress(const Character& hero, std::int64_t addedRankXP);

}  // namespace corvane
