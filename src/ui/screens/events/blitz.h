#pragma once

#include "engine/core/task.h"
#include "metagame/model/events/events_list.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/events/event_menu.h"
#include "ui/screens/mainhub/hub_context.h"

namespace metagame {
struct BlitzData;
}

namespace ui {

class CharacterPicture;
class DateCountdown;
class FxActionPlayer;
class Text;

class BlitzMainView : public ScreenView {
 public:
  static BlitzMainView& Create();

  core::Event<> PlayClicked;

  CharacterPicture& Champion() const { return *_champion; }
  void SetupValues(int32_t price, int32_t levelCap, int32_t reward);
  void SetupCountdown(int64_t timeToEnd);
  void TransitionEnter();
  void TransitionExit(std::function<void()> onComplete);  // the view ignores touches from then on

 private:
  void Fill();

  core::Ref<CharacterPicture> _champion;
  core::Ref<Text> _entryFee, _levelCap, _reward;
  core::Ref<DateCountdown> _countdown;
  core::Ref<FxActionPlayer> _transitionEnter;
};

// The menu of the weekend's blitz. Before each match, it signs the player up for the blitz of their league.
class BlitzMainViewController : public ScreenViewController<BlitzMainView>, public IEventMenuViewController {
 public:
  using Event = std::shared_ptr<metagame::EventItem>;

  BlitzMainViewController(const HubRef& hub, Event event);

 protected:
  void Present() override;
  void Back() override;
  bool IsLeaving() const override { return _isClosing; }

 private:
  void PlayButtonClicked() { Play().Forget(); }
  core::Task<> Play();
  bool IsOpen() const { return View() && !_isClosing; }
  const metagame::BlitzData& Blitz() const;
  core::Task<> CountDown();

  const HubRef _hub;
  const Event _event;
  bool _isBusy = false, _isClosing = false;
};

// Opens the blitz, after downloading its art if necessary.
core::Task<> OpenBlitz(HubRef hub, std::shared_ptr<metagame::EventItem> event);

}  // namespace ui
