#pragma once

#include "cluster/tarrow_exception.h"
#include "engine/core/task.h"

namespace cluster {

// Methods that other servers may call. Each takes one message and returns a task with another, or with
// nothing. They run on the main thread.
//
//   GameRemote::GameRemote() { Serve<&GameRemote::CreateMatch>("CreateMatch"); }
//   core::Task<protos::CreateMatchResponse> CreateMatch(protos::CreateMatchArg arg);
class BaseRemote {
 public:
  using Method = std::function<core::Task<std::string>(const std::string& argument)>;

  virtual ~BaseRemote() = default;
  const std::map<std::string, Method>& GetRemotesMap() const { return _methods; }

 protected:
  template <auto Method>
  void Serve(std::string name) {
    _methods[std::move(name)] = [this](const std::string& argument) { return Call(this, Method, argument); };
  }

 private:
  template <class Self, class Answer, class Argument>
  static core::Task<std::string> Call(BaseRemote* remote, core::Task<Answer> (Self::*method)(Argument),
                                      const std::string& bytes) {
    std::remove_cvref_t<Argument> argument;
    if (!argument.ParseFromString(bytes)) throw TarrowException("unreadable argument");
    core::Task<Answer> answer = (static_cast<Self*>(remote)->*method)(std::move(argument));
    if constexpr (std::is_void_v<Answer>) {
      co_await std::move(answer);
      co_return std::string();
    } else {
      const Answer message = co_await std::move(answer);
      co_return message.SerializeAsString();
    }
  }

  std::map<std::string, Method> _methods;
};

}  // namespace cluster
