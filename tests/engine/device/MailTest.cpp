/*
 * Checks the mailto link that WriteMail hands to the browser, using a browser function that only
 * stores the address.
 */
#include "engine/device/Mail.h"

#include "engine/Driver.h"
#include "engine/device/Device.h"

namespace engine {
namespace {

TEST(Mail, LeavesOutTextThatIsTooLongForALink) {
  static std::string opened;
  const auto browser = std::exchange(Device::Current().browser, [](const std::string& address) { opened = address; });
  const Driver driver({.offScreen = true});
  WriteMail("Café & tea", "one\n1+1=2");
  EXPECT_EQ(opened, "mailto:?subject=Caf%C3%A9%20%26%20tea&body=one%0A1%2B1%3D2");
  // Each { would be escaped to three characters, so a short notice replaces the body.
  WriteMail("heroes", std::string(40'000, '{'));
  EXPECT_TRUE(opened.starts_with("mailto:?subject=heroes&body=The%20text%20is%20too%20long")) << opened.substr(0, 99);
  EXPECT_LT(opened.size(), 300u);
  Device::Current().browser = browser;
}

}  // namespace
}  // namespace engine
