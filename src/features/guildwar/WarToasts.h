#pragma once

#include <functional>
#include <string>
#include <vector>

#include "features/guildwar/Wars.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// A notice about a war.
struct GuildWarToastMessage {
  std::string icon, text;
  std::function<void()> clear;  ///< tells the server that the player has seen the notice
};

/// Returns attacks on the player's nodes, banners to collect, and notices of the server.
template <class War>
std::vector<GuildWarToastMessage> ToastsOf(const typename War::Data& war);

class GuildWarToastCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void configure(const GuildWarToastMessage& message);

 private:
  engine::Ref<engine::Text> messageText_;
  engine::Ref<engine::Image> messageImage_;
};

/// The notices above the board of a war. A tap removes one; it returns if the server still has it.
class GuildWarToastScrollViewController final : public engine::Component, public CellsOf<GuildWarToastCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void refresh(std::vector<GuildWarToastMessage> messages);

 private:
  int NumberOfCellsInTable() override { return static_cast<int>(messages_.size()); }
  void ConfigureCellForIndex(GuildWarToastCell& cell, int index) override;
  void CellSelected(GuildWarToastCell& cell, int index) override;

  engine::Ref<ScrollViewContentController> scrollView_;
  std::vector<GuildWarToastMessage> messages_;
};

}  // namespace corvane
