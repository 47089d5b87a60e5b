#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "protocol/leaderboard.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class PlayerInfoPanel;
class TabButtonGroup;

struct ManagedMember {
  QxAccount_PlayerSummary summary;
  std::string grade;
  std::int32_t guildXP = 0;  ///< what the member gave to the guild
};

/// What the player has chosen to change, until it is saved. Members are known by their ids.
struct MemberEdits {
  std::string newOwner;
  std::map<std::string, std::string> grades;
  std::set<std::string> removals;

  /// What the member will be.
  std::string GradeOf(const ManagedMember& member) const;
};

/// A member whose grade can be chosen among tabs. It shows what the list knows and keeps nothing of it.
class GuildMembersManageContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetPlayerInfo(const ManagedMember& member, const MemberEdits& edits);

  std::function<void(const std::string& grade)> onGradePicked;
  std::function<void(bool remove)> onRemovalPicked;

 private:
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
  engine::Ref<engine::Text> gradeText_, guildXPText_, lastSessionText_;
  engine::Ref<engine::Button> deleteButton_, undoButton_;
  engine::Ref<TabButtonGroup> membershipPanel_;
  bool isShowing_ = false;
};

/// Where the leader and the officers choose grades and send members away. Only a save tells the server.
class GuildMembersManageScrollViewController : public engine::Component,
                                               public ItemsOf<GuildMembersManageContentCell, ManagedMember> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Begins anew, with nothing chosen.
  void Open();
  /// Called when the player is done here, whether or not something was saved.
  std::function<void(bool hasSaved)> onDone;

 private:
  void Load();
  void ShowMembers(const std::vector<const QxAccount_PlayerSummary*>& summaries,
                   const std::vector<QxLeaderboardRank>& ranks);
  void Show(GuildMembersManageContentCell& cell, const ManagedMember& member) override;
  void PickGrade(const ManagedMember& member, const std::string& grade);
  void PickOwner(const ManagedMember& member);
  void OnSave();
  engine::Routine DoSave();

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> saveButton_, cancelButton_;
  MemberEdits edits_;
};

}  // namespace corvane
