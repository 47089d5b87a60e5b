#pragma once

#include <string>
#include <vector>

#include "foundation/Table.h"

namespace corvane {

/// The display of an offer as a pack, from the table "offer_popup_display_data". Texts are localisation keys.
struct OfferPopupDisplayData {
  struct OfferItemData {
    std::string imageBundleName, imageName, itemText, itemSubtext1, itemSubtext2;
  };
  explicit OfferPopupDisplayData(const Row& row);

  std::string Title, BGImageBundle, BGImage, FGImageBundle, FGImage, AdditionalText, PriceBannerText;
  std::vector<OfferItemData> OfferItemsData;  ///< the list ends at the first item without a text
};

}  // namespace corvane
