/*
 * Loads the local match content once and shares it with callers.
 */
#pragma once

#include "match/assembly/local/local_match.h"

namespace match {

inline const LocalMatchContent& ShippedContent() {
  static const auto content = LocalMatchContent::Load("content");
  return content;
}

}  // namespace match
