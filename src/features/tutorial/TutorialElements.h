#pragma once

#include <string_view>
#include <vector>

namespace engine {
class SceneObject;
}

namespace corvane {

// Scripts name the parts of the screens as their templates do.

struct ElementSearch {
  bool allowWildcard = false;  ///< also a part whose name only begins so
  bool allowInactive = false;
  std::string_view forHeroKey = {};  ///< the one that shows this hero
};
/// The first one, itself included and depth first; null when there is none.
engine::SceneObject* findUIElementInHierarchy(std::string_view name, engine::SceneObject& root,
                                              const ElementSearch& how = {});
/// In the screens from the top one down, then in the dialogs, then in all else.
engine::SceneObject* findUIElementInSceneByName(std::string_view name, const ElementSearch& how = {});

}  // namespace corvane
