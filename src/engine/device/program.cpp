#include "engine/device/program.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace device {

std::string StartProgram(std::vector<std::string> command) {
  std::vector<char*> arguments;
  for (std::string& argument : command) arguments.push_back(argument.data());
  arguments.push_back(nullptr);
  pid_t process = 0;
  if (const int error = posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ))
    return std::generic_category().message(error);
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();
  return {};
}

}  // namespace device
