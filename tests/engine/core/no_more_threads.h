#pragma once

#include <pthread.h>

namespace core::testing {

// While this exists, the system refuses new threads, as if there were too many.
class NoMoreThreads {
 public:
  NoMoreThreads() {
    pthread_getattr_default_np(&_usual);
    pthread_attr_t huge = _usual;
    pthread_attr_setstacksize(&huge, size_t{1} << 60);
    pthread_setattr_default_np(&huge);
  }
  ~NoMoreThreads() { pthread_setattr_default_np(&_usual); }
  NoMoreThreads(const NoMoreThreads&) = delete;

 private:
  pthread_attr_t _usual;
};

}  // namespace core::testing
