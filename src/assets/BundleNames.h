#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// The bundle that holds an asset, in lower case. Assets of some bundles moved to others, which is logged.
std::string FixAssetBundleName(std::string_view bundle, std::string_view asset);

/// The folder of this platform's content on the download servers, which is also what its manifest is called there.
std::string_view GetPlatformName();

}  // namespace corvane
