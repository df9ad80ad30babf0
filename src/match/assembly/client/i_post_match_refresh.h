#pragma once

namespace match {

struct EndMatchPlayerResult;

// After a match, asks the metagame what has changed, and decides which offers and prompts await the player in
// the main hub.
class IPostMatchRefresh {
 public:
  virtual ~IPostMatchRefresh() = default;

  // Calls `decided` once, immediately or later. From then on, the player may leave the result.
  virtual void Refresh(const EndMatchPlayerResult& result, std::function<void()> decided) = 0;
};

class NullPostMatchRefresh final : public IPostMatchRefresh {
 public:
  void Refresh(const EndMatchPlayerResult&, std::function<void()> decided) override { decided(); }
};

}  // namespace match
