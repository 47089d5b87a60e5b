#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "account/FeatureManager.h"

namespace corvane {

/// All heroes that the player ever had, by their names.
class HeroCollection final : public FeatureManager {
 public:
  explicit HeroCollection(ClientAccountData&) {}
  void Start(const LoginAccountData&) override { SyncHeroCollectionInfo(); }

  /// Names between commas, with one before the first and behind the last.
  const std::string& getHeroCollection() const { return heroCollection_; }
  bool isHeroInCollection(std::string_view xmlName) const;
  bool isHeroUnseen(std::string_view xmlName) const;
  std::int32_t UnseenHeroesCount() const;
  void addHeroToCollection(std::string_view xmlName, bool addToUnseenCollectionToo);
  /// A new hero: also unseen, unless the player had one before.
  void addPossibleHeroToCollection(std::string_view xmlName);
  void SetHeroSeen(const std::string& xmlName);
  void SyncHeroCollectionInfo(std::function<void(bool success)> callback = nullptr);
  void SearchForNewHeroCollectionHeroes(std::function<void(bool success, std::int32_t newHeroes)> callback = nullptr);

 private:
  std::string heroCollection_, unseenHeroes_;
};

}  // namespace corvane
