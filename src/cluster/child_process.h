#pragma once

namespace cluster {

bool Answers(uint16_t port);  // whether somebody on this machine does

// A program that runs beside this one and ends with it, whatever ends this one; unless it ends by itself.
class ChildProcess {
 public:
  enum class Ends { WithThisProgram, ByItself };

  ChildProcess() = default;
  // Its output goes to the file. core::InvalidOperation when there is no such program.
  ChildProcess(const std::vector<std::string>& command, const std::filesystem::path& output,
               Ends ends = Ends::WithThisProgram);
  ChildProcess(ChildProcess&& other) noexcept : _id(std::exchange(other._id, 0)) {}
  ChildProcess& operator=(ChildProcess&& other) noexcept {
    std::swap(_id, other._id);
    return *this;
  }
  ~ChildProcess() { Stop(); }

  bool IsRunning();
  // Returns once something on this machine answers there; core::InvalidOperation when the program has ended.
  void WaitForPort(uint16_t port, const char* name);
  void AskToEnd();           // without waiting for it
  void Leave() { _id = 0; }  // it runs on
  int Stop();                // asks it to end and waits for its exit code; -1 when it didn't end by itself
  void Kill();               // as if it had crashed
  void Hang(bool hangs);     // alive, but silent

 private:
  int Signal(int signal);
  int _id = 0;
};

}  // namespace cluster
