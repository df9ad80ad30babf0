#pragma once

namespace cluster {

bool Answers(uint16_t port);  // true if something on this machine accepts connections there

// A program that this one starts. The destructor stops it. If this program dies without calling the
// destructor, the child is killed, too, unless it is Ends::ByItself.
class ChildProcess {
 public:
  enum class Ends { WithThisProgram, ByItself };

  ChildProcess() = default;
  // Appends the program's output to a file. Also looks for the program in /usr/sbin: Debian installs brokers
  // there, but only root has it in PATH. Throws core::InvalidOperation if there is no such program.
  ChildProcess(const std::vector<std::string>& command, const std::filesystem::path& output,
               Ends ends = Ends::WithThisProgram);
  ChildProcess(ChildProcess&& other) noexcept : _id(std::exchange(other._id, 0)) {}
  ChildProcess& operator=(ChildProcess&& other) noexcept {
    std::swap(_id, other._id);
    return *this;
  }
  ~ChildProcess() { Stop(); }

  bool IsRunning();
  size_t Memory() const;  // in bytes, also what is swapped out; 0 if the program has ended
  // Returns once something on this machine answers on the port. Throws core::InvalidOperation if that fails.
  void WaitForPort(uint16_t port, const char* name);
  void AskToEnd();           // without waiting for it
  void Leave() { _id = 0; }  // lets the program run on
  // Asks the program to end and waits for it, but kills a program that takes longer than `patience`, as it
  // hangs. Returns the exit code, or -1 if there is none.
  int Stop(std::chrono::milliseconds patience = std::chrono::minutes(1));
  void Kill();            // as if it had crashed
  void Hang(bool hangs);  // true: suspends the program; false: resumes it

 private:
  int Signal(int signal);
  int _id = 0;
};

}  // namespace cluster
