#pragma once

namespace match {

struct EndMatchPlayerResult;

// After a match the metagame is asked for what changed with it, and decides which offers and prompts await
// the player in the main hub.
class IPostMatchRefresh {
 public:
  virtual ~IPostMatchRefresh() = default;

  // `decided` is called once, at once or later: from then on the player may leave the result.
  virtual void Refresh(const EndMatchPlayerResult& result, std::function<void()> decided) = 0;
};

class NullPostMatchRefresh final : public IPostMatchRefresh {
 public:
  void Refresh(const EndMatchPlayerResult&, std::function<void()> decided) override { decided(); }
};

}  // namespace match
