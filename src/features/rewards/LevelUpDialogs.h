#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxAccount_AccountVIPLevelUpMessage;
class QxAccount_CorvaneRaidVIPLevelUpMessage;
class QxGuild_LevelUpMessage;
class QxReward_RewardDefinition;
class RewardItemPanel;

/// Base class of dialogs that show a new level and tiles with its rewards.
class RewardedLevelUpDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void ShowLevel(const std::string& title, const std::string& newLevel);
  void ShowRewards(const QxReward_RewardDefinition& rewards);
  RewardItemPanel& AddTile();

 private:
  engine::Ref<engine::Text> titleText_, newLevelText_;
  engine::Ref<engine::SceneObject> rewardItemsGroup_;
  engine::Prototype<RewardItemPanel> rewardPrefab_;
};

/// "VIPLevelUP": a new VIP level or a new level in boss raids.
class VIPLevelUpDialogController final : public RewardedLevelUpDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const QxAccount_AccountVIPLevelUpMessage& levelUp);
  void Init(const QxAccount_CorvaneRaidVIPLevelUpMessage& levelUp);

 private:
  void Show(const char* levelKey, std::int32_t level, std::int32_t addedAirships,
            const QxReward_RewardDefinition& rewards);
  engine::Ref<engine::Text> airshipReward_;
};

/// "GuildLevelUp": a new guild level, with new items in the guild's shop.
class GuildLevelUpDialogController final : public RewardedLevelUpDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const QxGuild_LevelUpMessage& levelUp);

 private:
  void ShowNewShopRewards(std::int32_t newGuildLevel);
  engine::Ref<engine::Image> guildAvatar_;
};

}  // namespace corvane
