#include "features/pathoftheancients/PathOfTheAncientsData.h"

namespace corvane {

void RegisterPathOfTheAncients() { FeatureManager::Add<PathOfTheAncientsData>(); }

}  // namespace corvane
