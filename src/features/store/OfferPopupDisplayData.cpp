/*
 * Reads one table row into the texts, pictures and up to four items of an offer's pack.
 */
#include "features/store/OfferPopupDisplayData.h"

namespace corvane {

OfferPopupDisplayData::OfferPopupDisplayData(const Row& row) {
  row.Read("title", Title);
  row.Read("BGImageBundle", BGImageBundle);
  row.Read("BGImage", BGImage);
  row.Read("FGImageBundle", FGImageBundle);
  row.Read("FGImage", FGImage);
  row.Read("additionalText", AdditionalText);
  row.Read("priceBannerText", PriceBannerText);
  for (const std::string number : {"1", "2", "3", "4"}) {
    const auto cell = [&](const char* column) { return row.GetOr(column + number, ""); };
    // Items must be numbered without gaps: with itemText1 and itemText3 but no itemText2, just the
    // first is read.
    if (!row.Has("itemText" + number)) break;
    OfferItemsData.push_back(
        {cell("itemImageBundle"), cell("itemImage"), cell("itemText"), cell("itemSubtext"), cell("itemMoreSubtext")});
  }
}

}  // namespace corvane
