#pragma once

#include <functional>

#include "gamedata/StoredForms.h"

namespace corvane {

class AssetData;

/// A class stored as JSON records. Other classes are stored as XML.
template <class T>
concept JsonRecord = T::StoredAsJson;

/// Loads definitions by file name, ignoring case:
///
///   if (const auto ability = Definitions::Load<AbilityXML>("knight_slash")) ...
///
/// Each definition is read once, shared and immutable. Main thread only.
class Definitions {
 public:
  /// Returns null if the definition is missing or invalid. Invalid ones are reported.
  template <Described T>
  static std::shared_ptr<const T> Load(std::string_view file) {
    return std::static_pointer_cast<const T>(Find(file, type<T>));
  }

  /// Reads a text that came with other data, for example with a mission. Returns null if it is invalid.
  template <Described T>
  static std::shared_ptr<const T> Read(std::string_view file, std::string_view xml) {
    return std::static_pointer_cast<const T>(Parse(file, xml, false, type<T>));
  }

  /// Returns the text of an XML definition, preferably the server's version. Empty if there is none.
  static AssetData LoadString(std::string_view file);

  /// Calls back with the text of each mission. Known missions are reported at once. If some are missing, the server is
  /// asked for them and then all are reported again. Texts of unknown missions are empty.
  using OnMission = std::function<void(const std::string& file, std::string_view xml)>;
  static void LoadMissionXMLs(std::vector<std::string> files, OnMission onMission);

  /// Definitions are then read again from the same texts. Not needed after a change of content.
  static void ClearCache();

 private:
  struct Type {
    const std::type_info& id;
    const char* xmlRoot;
    bool inJson;
    std::pair<std::shared_ptr<void>, AnyRecord> (*make)();
  };
  template <class T>
  static std::pair<std::shared_ptr<void>, AnyRecord> Make() {
    const auto record = std::make_shared<T>();
    return {record, *record};
  }
  template <class T>
  static constexpr Type type = {typeid(T), T::XmlRoot, JsonRecord<T>, &Make<T>};

  static std::shared_ptr<const void> Find(std::string_view file, const Type& type);
  static std::shared_ptr<const void> Parse(std::string_view file, std::string_view text, bool isJson, const Type& type);
};

}  // namespace corvane
