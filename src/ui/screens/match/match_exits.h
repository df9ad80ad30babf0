#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/match_navigation.h"
#include "match/assembly/client/metagame_silence.h"
#include "ui/screens/matchmaking/match_search.h"

namespace ui {

struct MatchKind;

// The ways out of an online match. What disturbs players rests until they have taken one, whichever that is.
class MatchExits final : public core::Object, public match::IMatchNavigation {
 public:
  MatchExits(const Services& services, const MatchKind& kind);

  // Ends once the player is back: then the match may end, but not within the call. Cancelled if this goes first, so
  // whoever awaits it mustn't hold this himself.
  core::Task<> Left() const { return _left.GetTask(); }

  void PlayRematch(const MatchSearch& rematch);
  const std::optional<MatchSearch>& Rematch() const { return _rematch; }  // that he plays next

  void BeginPlay();  // once more: the first time begins with this
  void EndPlay() override;
  void ExitMatch() override;
  void Leave() override;
  void Cancel() override;
  void RequestPresentMatchWarning(std::string_view textKey) override;

 private:
  bool CanShowAd() const;
  void GoBack() const;
  void Finish(const std::function<void()>& goBack);

  const Services _services;
  const MatchKind& _kind;
  match::MatchSilence _silence;
  const core::CompletionSource<> _left;
  std::optional<MatchSearch> _rematch;
  bool _hasLeft = false;
};

}  // namespace ui
