#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class PlayerInfoPanel;

/// Shows when the player was last online. Hidden for players who have never played.
void ShowLastSession(const engine::Ref<engine::Text>& label, const QxAccount_PlayerSummary& summary,
                     const std::string& text);

class GuildMembersContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetPlayerInfo(const QxAccount_PlayerSummary& summary, const std::string& grade);

 private:
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
  engine::Ref<engine::Text> gradeText_, lastSessionText_;
  engine::Ref<engine::Button> fightButton_;
};

struct GuildMember {
  QxAccount_PlayerSummary summary;
  std::string grade;
};

/// Lists the members of any guild. Members whose data cannot be loaded are left out.
class GuildMembersScrollViewController : public engine::Component,
                                         public ItemsOf<GuildMembersContentCell, GuildMember> {
 public:
  void Bind(engine::Binding& bind) override;
  void SetMembers(const std::vector<QxGuildMembership>& members);

 private:
  void Show(GuildMembersContentCell& cell, const GuildMember& member) override {
    cell.SetPlayerInfo(member.summary, member.grade);
  }

  engine::Ref<ScrollViewContentController> scrollView_;
};

}  // namespace corvane
