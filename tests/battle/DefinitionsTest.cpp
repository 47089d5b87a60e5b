#include <gtest/gtest.h>

#include "battle/flow/MissionXML.h"
#include "battle/units/CharacterXML.h"
#include "support/DefinitionForms.h"
#include "support/LogLines.h"

namespace {

using namespace corvane;

TEST(Definitions, ComeBackFromBothForms) {
  for (const Form form : {Form::Xml, Form::Json}) {
    ExpectKept<CharacterXML>(form);
    ExpectKept<MissionXML>(form);
  }
}

}  // namespace
