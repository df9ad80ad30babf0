#pragma once

#include "match/model/contexts.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"

namespace match {

// Returns the approved inputs of a kind, which the server simulates in this step.
inline ecs::Group<InputEntity> ApprovedInputs(Contexts& contexts, ecs::Holding<InputEntity> preInput) {
  return contexts.input.GetGroup(InputMatcher::AllOf(preInput, InputMatcher::Approved));
}

}  // namespace match
