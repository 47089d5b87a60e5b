#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// Returns the bundle that contains an asset, in lower case. Some assets have moved to other bundles, which is logged.
std::string FixAssetBundleName(std::string_view bundle, std::string_view asset);

/// The name of the platform's content folder on the download server, and of its manifest.
std::string_view GetPlatformName();

}  // namespace corvane
