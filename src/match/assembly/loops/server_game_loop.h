#pragma once

#include "match/assembly/loops/abstract_game_loop.h"

namespace match {

// Told of the failure that stopped a match, with everything the match still holds.
class IMatchExceptionHandler {
 public:
  virtual ~IMatchExceptionHandler() = default;
  virtual void HandleException(const std::exception& exception, RudaraContexts& contexts) = 0;
};

// The server's loop: a failure stops its match, and only that one.
class ServerGameLoop : public AbstractGameLoop {
 public:
  using AbstractGameLoop::AbstractGameLoop;

  // Without a handler the failure goes on to the engine, which logs it.
  std::shared_ptr<IMatchExceptionHandler> ExceptionHandler;

 protected:
  void RunFixedPass() override;
  void RunUpdatePass() override;

 private:
  void StopAndReport(const std::exception& exception);
};

}  // namespace match
