#pragma once

#include <map>
#include <string>
#include <vector>

#include "assets/Bundle.h"
#include "assets/BundleManifest.h"
#include "content/packer/Sources.h"

namespace corvane::content {

/// The source files of a bundle.
class SourceBundle {
 public:
  /// Returns all bundles. Throws FormatError with the file name if a file cannot be part of a bundle.
  static std::vector<SourceBundle> FindAll(const Sources& sources);

  const std::string& Name() const { return name_; }
  const std::vector<std::string>& Dependencies() const { return dependencies_; }
  /// Changes with the content and the kind of packing.
  std::string Key(Bundle::Packing packing) const;
  /// Returns the bundle file. Any thread.
  std::string Pack(Bundle::Packing packing) const;

 private:
  struct Asset {
    std::string path;
    SourceFilePtr file;
  };
  void Add(const std::string& path, const SourceFilePtr& file);

  std::string name_;
  std::vector<std::string> dependencies_;
  std::map<std::string, Asset> assets_;  // keyed by name
};

}  // namespace corvane::content
