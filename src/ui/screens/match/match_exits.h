#pragma once

#include "match/assembly/client/match_navigation.h"
#include "ui/framework/client_services.h"

namespace ui {

struct MatchKind;

// The ways out of an online match. What disturbs players rests until they have taken one, whichever that is.
class MatchExits final : public core::Object, public match::IMatchNavigation {
 public:
  // `exit` is called once the player is back.
  MatchExits(const Services& services, const MatchKind& kind, std::function<void()> exit);
  ~MatchExits() override;

  void PlayAgain();
  bool WantsAnother() const { return _wantsAnother; }

  void ExitMatch() override;
  void Leave() override;
  void Cancel() override;
  void RequestPresentMatchWarning(std::string_view textKey) override;

 private:
  void Finish(const std::function<void()>& goBack);

  const Services _services;
  const MatchKind& _kind;
  const std::shared_ptr<match::MetagameSilence> _silence;
  const std::function<void()> _exit;
  bool _hasLeft = false, _wantsAnother = false;
};

}  // namespace ui
