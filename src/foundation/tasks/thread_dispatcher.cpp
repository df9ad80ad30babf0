/*
 * Creates the default dispatcher during static initialization, so static initializers in other
 * files may still find the pointer null.
 */
#include "foundation/tasks/thread_dispatcher.h"

#include "foundation/tasks/lazy_dispatcher.h"

namespace foundation {

std::shared_ptr<IThreadDispatcher> ThreadDispatcher::defaultDispatcher = std::make_shared<LazyDispatcher>();

}  // namespace foundation
