#pragma once

#include <map>
#include <string>
#include <vector>

#include "assets/Bundle.h"
#include "assets/BundleManifest.h"
#include "content/packer/Sources.h"

namespace corvane::content {

/// A bundle as it stands in the sources, on its way to a file.
class SourceBundle {
 public:
  /// All of them. Throws FormatError, naming the file, for what no bundle can hold.
  static std::vector<SourceBundle> FindAll(const Sources& sources);

  const std::string& Name() const { return name_; }
  const std::vector<std::string>& Dependencies() const { return dependencies_; }
  /// Changes with anything inside it, and with the way to pack.
  std::string Key(Bundle::Packing packing) const;
  /// The file. Any thread.
  std::string Pack(Bundle::Packing packing) const;

 private:
  struct Asset {
    std::string path;
    SourceFilePtr file;
  };
  void Add(const std::string& path, const SourceFilePtr& file);

  std::string name_;
  std::vector<std::string> dependencies_;
  std::map<std::string, Asset> assets_;  // by name
};

}  // namespace corvane::content
