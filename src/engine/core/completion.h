#pragma once

namespace core {

// Finishes exactly once: when told to, or when its last copy is dropped. Give one to whatever must give back a
// popup, an input blocker or a wallet, so that a forgotten callback doesn't hold it for ever.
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
