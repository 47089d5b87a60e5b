#pragma once

#include <string_view>
#include <vector>

namespace engine {
class SceneObject;
}

namespace corvane {

// Scripts refer to elements of screens by the object names in the templates.

struct ElementSearch {
  bool allowWildcard = false;  ///< also finds names that only start with this text
  bool allowInactive = false;
  /// Only an element that shows this hero. "spare" means any hero who is not needed for the next battle.
  std::string_view forHeroKey = {};
};
/// Returns the first match, depth first and including `root` itself, or null.
engine::SceneObject* findUIElementInHierarchy(std::string_view name, engine::SceneObject& root,
                                              const ElementSearch& how = {});
/// Searches the screens from top to bottom, then the dialogs, then everything else.
engine::SceneObject* findUIElementInSceneByName(std::string_view name, const ElementSearch& how = {});

}  // namespace corvane
