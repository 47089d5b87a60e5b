#pragma once

#include <string>
#include <vector>

#include "foundation/Table.h"

namespace corvane {

/// How an offer is advertised as a pack, by its row of the table "offer_popup_display_data". Texts are keys.
struct OfferPopupDisplayData {
  struct OfferItemData {
    std::string imageBundleName, imageName, itemText, itemSubtext1, itemSubtext2;
  };
  explicit OfferPopupDisplayData(const Row& row);

  std::string Title, BGImageBundle, BGImage, FGImageBundle, FGImage, AdditionalText, PriceBannerText;
  std::vector<OfferItemData> OfferItemsData;  ///< up to the first without a text
};

}  // namespace corvane
