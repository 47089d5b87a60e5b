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
  std::int32_t guildXP = 0;  ///< the member's contributions
};

/// Unsaved changes by player ID.
struct MemberEdits {
  std::string newOwner;
  std::map<std::string, std::string> grades;
  std::set<std::string> removals;

  /// Returns the member's grade after these changes.
  std::string GradeOf(const ManagedMember& member) const;
};

/// A member with tabs to choose the grade. The list keeps the changes, not the cell.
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

/// Lets leaders and officers change grades and remove members. Nothing is sent before the player saves.
class GuildMembersManageScrollViewController : public engine::Component,
                                               public ItemsOf<GuildMembersManageContentCell, ManagedMember> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Reloads the members and discards all changes.
  void Open();
  /// Called when the player saves or cancels.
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
