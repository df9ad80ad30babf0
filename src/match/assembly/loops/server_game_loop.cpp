#include "match/assembly/loops/server_game_loop.h"

namespace match {

void ServerGameLoop::RunFixedPass() try {
  AbstractGameLoop::RunFixedPass();
} catch (const std::exception& exception) {
  StopAndReport(exception);
}

void ServerGameLoop::RunUpdatePass() try {
  AbstractGameLoop::RunUpdatePass();
} catch (const std::exception& exception) {
  StopAndReport(exception);
}

void ServerGameLoop::StopAndReport(const std::exception& exception) {
  const auto tell = OnFailure;  // it may let go of this loop
  Stop();
  if (!tell) throw;
  tell(exception);
}

}  // namespace match
