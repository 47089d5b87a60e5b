#pragma once

#include <string>

#include "engine/Binding.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// The player's shards of a hero, with a button for summoning.
class HeroEventShardSummonCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Icon and offer can be empty; they then follow from the shard.
  void SetUp(const std::string& shardKey, const std::string& icon, const std::string& storeOfferID);

 private:
  void ShowPicture(const std::string& shardKey, const std::string& heroKey, const std::string& icon) const;

  engine::Ref<engine::Image> heroImage;
  engine::Ref<engine::Text> statusText;
  engine::Ref<engine::Button> summonButton;
};

}  // namespace corvane
