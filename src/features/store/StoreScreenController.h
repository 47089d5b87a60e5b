#pragma once

#include <string>
#include <vector>

#include "features/store/OfferList.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class StoreOfferNewCountControl;
class TabButton;
class TabButtonGroup;

/// The tab of a category, with its name and number of new offers.
class StoreCategoryButton final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStoreCategoryKey(const std::string& key);

 private:
  engine::Ref<engine::Text> categoryTitleText_;
  engine::Ref<StoreOfferNewCountControl> newCount_;
};

/// A shop with a tab and a list for each category. Opened by `PresentStore`.
class StoreScreenController final : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void ScreenDidAppear() override;

  void SetShopKey(const std::string& shopKey) { selectedShopKey_ = shopKey; }
  void SetCategory(const std::string& category) { selectedCategory_ = category; }
  void SetTutorialWaitForOfferID(const std::string& offerID) { tutorialWaitForOfferID_ = offerID; }

 private:
  /// Keeps the selected category if it still has offers. Otherwise selects the first one.
  void ReloadOffersAndCategories();
  void OnStoreCategoryButtonSelected(const TabButton& tab);
  engine::Routine ReloadSoon();

  struct Category {
    OfferList offers;
    bool isFilled = false;  // hidden lists are filled when they are shown
  };
  std::vector<Category> categories_;
  engine::Ref<TabButtonGroup> tabButtonGroup_;
  std::vector<engine::Ref<ScrollViewContentController>> offersScrollViews_;
  std::string selectedShopKey_, selectedCategory_, tutorialWaitForOfferID_;
  bool hasExpiredContextualOffers_ = false;
};

}  // namespace corvane
