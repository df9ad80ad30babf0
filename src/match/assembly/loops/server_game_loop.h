#pragma once

#include "match/assembly/loops/abstract_game_loop.h"

namespace match {

// The server's loop: a failure stops its match, and only that one.
class ServerGameLoop : public AbstractGameLoop {
 public:
  using AbstractGameLoop::AbstractGameLoop;

  // Told of the failure once the loop has stopped; the match still holds everything. Without a handler the
  // failure goes on to the engine, which logs it.
  std::function<void(const std::exception&)> OnFailure;

 protected:
  void RunFixedPass() override;
  void RunUpdatePass() override;

 private:
  void StopAndReport(const std::exception& exception);
};

}  // namespace match
