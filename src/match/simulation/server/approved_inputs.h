#pragma once

#include "match/model/contexts.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"

namespace match {

// The inputs of a kind that the server plays in this step.
inline ecs::Group<InputEntity> ApprovedInputs(Contexts& contexts, ecs::Holding<InputEntity> preInput) {
  return contexts.input.GetGroup(InputMatcher::AllOf(preInput, InputMatcher::Approved));
}

}  // namespace match
