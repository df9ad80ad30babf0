#include "cluster/child_process.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/error.h"

namespace cluster {

bool Answers(uint16_t port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const bool answers = connect(probe, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  close(probe);
  return answers;
}

ChildProcess::ChildProcess(const std::vector<std::string>& command, const std::filesystem::path& output,
                           Ends ends) {
  std::vector<char*> arguments;
  for (const std::string& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
  arguments.push_back(nullptr);
  const std::string system = "/usr/sbin/" + command[0];
  const int log = open(output.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
  int failed[2];  // closed when the program starts; written to if it can't be started
  if (log < 0 || pipe2(failed, O_CLOEXEC) != 0)
    throw core::InvalidOperation("no output file " + output.string() + " for " + command[0]);
  _id = fork();
  if (_id == 0) {
    if (ends == Ends::WithThisProgram) prctl(PR_SET_PDEATHSIG, SIGKILL);
    setpgid(0, 0);  // Ctrl-C ends only this program, which then ends the child
    dup2(log, STDOUT_FILENO);
    dup2(log, STDERR_FILENO);
    execvp(arguments[0], arguments.data());
    execv(system.c_str(), arguments.data());
    [[maybe_unused]] const auto written = write(failed[1], "!", 1);
    _exit(127);
  }
  close(log);
  close(failed[1]);
  char mark;
  const bool missing = _id < 0 || read(failed[0], &mark, 1) == 1;
  close(failed[0]);
  if (!missing) return;
  Kill();
  throw core::InvalidOperation("can't start " + command[0]);
}

bool ChildProcess::IsRunning() {
  if (_id > 0 && waitpid(_id, nullptr, WNOHANG) == _id) _id = 0;
  return _id > 0;
}

size_t ChildProcess::Memory() const {
  std::ifstream status("/proc/" + std::to_string(_id) + "/status");
  size_t sum = 0, kilobytes = 0;
  for (std::string word; status >> word;)
    if ((word == "VmRSS:" || word == "VmSwap:") && status >> kilobytes) sum += kilobytes << 10;
  return sum;
}

void ChildProcess::WaitForPort(uint16_t port, const char* name) {
  const auto end =
      std::chrono::steady_clock::now() + std::chrono::minutes(1);  // only a program that hangs takes so long
  while (IsRunning() && std::chrono::steady_clock::now() < end) {
    if (Answers(port)) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  throw core::InvalidOperation(std::string(name) + " doesn't start on port " + std::to_string(port));
}

void ChildProcess::AskToEnd() {
  if (_id > 0) kill(_id, SIGTERM);
}

int ChildProcess::Stop(std::chrono::milliseconds patience) {
  AskToEnd();
  const auto end = std::chrono::steady_clock::now() + patience;
  const auto hasEnded = [this] {
    siginfo_t ended{};
    return waitid(P_PID, static_cast<id_t>(_id), &ended, WEXITED | WNOHANG | WNOWAIT) != 0 ||
           ended.si_pid != 0;
  };
  while (_id > 0 && !hasEnded() && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  return Signal(SIGKILL);  // changes nothing if the program has ended
}

void ChildProcess::Kill() { Signal(SIGKILL); }

void ChildProcess::Hang(bool hangs) {
  if (_id <= 0) return;
  kill(_id, hangs ? SIGSTOP : SIGCONT);
  if (hangs) waitpid(_id, nullptr, WUNTRACED);  // waits until all its threads have stopped
}

int ChildProcess::Signal(int signal) {
  if (_id <= 0) return -1;
  kill(_id, signal);
  int status = -1;
  waitpid(std::exchange(_id, 0), &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

}  // namespace cluster
