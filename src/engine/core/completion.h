#pragma once

namespace core {

// Calls a function exactly once: on Finish, or when its last copy is destroyed. Give one to code that must
// release a popup, an input blocker or a wallet: they are released even if that code forgets to call back.
//
//   ShowReward(reward, Completion([popup] { popup->Close(); }));
class Completion {
 public:
  Completion() = default;  // has finished
  explicit Completion(std::function<void()> onFinished);

  void Finish() const;
  bool IsFinished() const;

 private:
  struct Pending;
  std::shared_ptr<Pending> _pending;
};

}  // namespace core
