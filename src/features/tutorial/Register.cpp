#include "features/tutorial/TutorialManager.h"

namespace corvane {

void RegisterTutorial() { Services::Set<RunningTutorials>(std::make_shared<TutorialManager>()); }

}  // namespace corvane
