#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/match_navigation.h"
#include "match/assembly/client/metagame_pause.h"
#include "ui/screens/matchmaking/match_search.h"

namespace ui {

struct MatchKind;

// The ways out of an online match. Whatever could disturb the player is suspended until they take one of
// them.
class MatchExits final : public core::Object, public match::IMatchNavigation {
 public:
  MatchExits(const Services& services, const MatchKind& kind);

  // Ends once the player is back. The match may be destroyed then, but not within the call. Cancelled if this
  // object is destroyed first: whoever awaits the task must not own this object.
  core::Task<> Left() const { return _left.GetTask(); }

  void PlayRematch(const MatchSearch& rematch);
  const std::optional<MatchSearch>& Rematch() const { return _rematch; }  // played next

  void BeginPlay();  // resumes play after EndPlay; play begins with the constructor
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
  match::MetagamePauseScope _pause;
  const core::CompletionSource<> _left;
  std::optional<MatchSearch> _rematch;
  bool _hasLeft = false;
};

}  // namespace ui
