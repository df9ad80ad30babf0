/*
 * Makes a LazyDispatcher the initial dispatcher; assigning another one drops this reference to it.
 */
#include "foundation/thread_dispatcher.h"

#include "foundation/lazy_dispatcher.h"

namespace foundation {

std::shared_ptr<IThreadDispatcher> ThreadDispatcher::defaultDispatcher = std::make_shared<LazyDispatcher>();

}  // namespace foundation
