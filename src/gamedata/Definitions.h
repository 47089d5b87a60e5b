#pragma once

#include <functional>

#include "gamedata/StoredForms.h"

namespace corvane {

class AssetData;

/// A class whose files hold JSON records; those of the others are XML.
template <class T>
concept JsonRecord = T::StoredAsJson;

/// The definitions that the content holds as records, by the names of their files, in any letter case:
///
///   if (const auto ability = Definitions::Load<AbilityXML>("knight_slash")) ...
///
/// Each is read once; all who ask share it, and nobody changes it. Main thread only.
class Definitions {
 public:
  /// Null when there is none, or when it cannot be read, which is reported.
  template <Described T>
  static std::shared_ptr<const T> Load(std::string_view file) {
    return std::static_pointer_cast<const T>(Find(file, type<T>));
  }

  /// Reads a text that came with something else, a mission's ticket for example. Null when it cannot be read.
  template <Described T>
  static std::shared_ptr<const T> Read(std::string_view file, std::string_view xml) {
    return std::static_pointer_cast<const T>(Parse(file, xml, false, type<T>));
  }

  /// The text of an XML definition: what the server sent, else what the content has. Empty when neither.
  static AssetData LoadString(std::string_view file);

  /// Calls back with the text of each mission: at once for those at hand. The server is asked for the others, and when
  /// it answers, all are given, again too; the text of one that nobody has is empty.
  using OnMission = std::function<void(const std::string& file, std::string_view xml)>;
  static void LoadMissionXMLs(std::vector<std::string> files, OnMission onMission);

  /// Forgets what was read, so that it is read again from the same texts. Another content version needs no telling.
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
