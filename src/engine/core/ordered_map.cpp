/*
 * Emits the string index's code, which the header's extern declaration suppresses elsewhere.
 */
#include "engine/core/ordered_map.h"

namespace core::detail {

template class KeyIndex<std::string>;

}  // namespace core::detail
