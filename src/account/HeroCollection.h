#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "account/FeatureManager.h"

namespace corvane {

/// The names of all heroes that the player has ever had.
class HeroCollection final : public FeatureManager {
 public:
  explicit HeroCollection(ClientAccountData&) {}
  void Start(const LoginAccountData&) override { SyncHeroCollectionInfo(); }

  /// Names separated by commas, with a comma at both ends.
  const std::string& getHeroCollection() const { return heroCollection_; }
  bool isHeroInCollection(std::string_view xmlName) const;
  bool isHeroUnseen(std::string_view xmlName) const;
  std::int32_t UnseenHeroesCount() const;
  void addHeroToCollection(std::string_view xmlName, bool addToUnseenCollectionToo);
  /// Adds a hero to the collection and to the unseen heroes, unless the player had it before.
  void addPossibleHeroToCollection(std::string_view xmlName);
  void SetHeroSeen(const std::string& xmlName);
  void SyncHeroCollectionInfo(std::function<void(bool success)> callback = nullptr);
  void SearchForNewHeroCollectionHeroes(std::function<void(bool success, std::int32_t newHeroes)> callback = nullptr);

 private:
  std::string heroCollection_, unseenHeroes_;
};

}  // namespace corvane
