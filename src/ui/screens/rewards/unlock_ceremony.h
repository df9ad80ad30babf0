#pragma once

#include "engine/core/routine.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/rewards/prize_card.h"

namespace assets {
struct LegendsUnlockCharacterData;
struct Look;
}  // namespace assets
namespace presentation {
class CharacterMenuVisual;
}

namespace ui {

class Group;
class StageView;

// Returns a champion's look with the gear of the player's active deck.
assets::Look LookInOwnGear(const Services& services, const std::string& characterId,
                           const std::string& skinId = "");

// Celebrates something that the player has never had: light gathers, then it appears. Can't be skipped.
class UnlockCeremony : public core::Behaviour {
 public:
  bool IsAnimating() const { return !_finishedAnimating; }
  void Dismiss();  // stops its sounds, fades and ends

 protected:
  struct Settings {
    const theme::Tone& Tone;
    std::string_view TitleKey;
    float Seconds;         // until it may be dismissed
    bool IsBrief = false;  // the light gathers twice as fast
  };
  void Build(const Settings& settings, std::shared_ptr<MetagameAudioCollection> audio);
  RectTransform& Body() const { return *_body; }
  const std::shared_ptr<MetagameAudioCollection>& Audio() const { return _audioPlayer; }
  void ShowName(const LocalizedString& name, const LocalizedString& subtitle);

  virtual void Reveal() = 0;  // called as the light flashes, to show what was won
  virtual void StopSounds() const = 0;

 private:
  core::Routine Play(float gathering, float afterwards);
  void Gather(float seconds);

  std::shared_ptr<MetagameAudioCollection> _audioPlayer;
  core::Ref<Group> _group;
  core::Ref<RectTransform> _body;
  core::Ref<Image> _rays, _ball, _whiteFlash;
  core::Ref<RectTransform> _sparks, _words;
  core::Ref<Text> _cardName, _cardSubtitle, _tapToContinue;
  bool _finishedAnimating = false;
};

// Celebrates a new card or title.
class NewCardTimelinePlayer final : public UnlockCeremony {
 public:
  // `isBrief`: the player has just seen another ceremony, so this one is shorter.
  static NewCardTimelinePlayer& Create(theme::Parent parent, const Services& services, BagItemPrizeData data,
                                       bool isBrief = false);

 protected:
  void Reveal() override;
  void StopSounds() const override;

 private:
  void ShowTitle(RectTransform& holder);
  void ShowCard(RectTransform& holder);

  Services _services;
  BagItemPrizeData _cardData;
};

// Celebrates a new champion, or a new outfit, which its champion wears.
class NewCharacterTimelinePlayer final : public UnlockCeremony {
 public:
  static NewCharacterTimelinePlayer& Create(theme::Parent parent, const Services& services,
                                            const std::string& characterId, const std::string& skinId = {});

 protected:
  void Reveal() override;
  void StopSounds() const override;

 private:
  void ShowLegend();
  void Taunt(size_t index);

  core::Ref<StageView> _stage;
  core::Ref<Image> _shadow;  // the stage's image once more, large and dark, behind the champion
  std::vector<core::Ref<presentation::CharacterMenuVisual>> _characters;
  std::vector<LocalizedString> _names;  // one for each character
  LocalizedString _subtitle;
  std::shared_ptr<const assets::LegendsUnlockCharacterData> _legend;  // null if the champion is no legend
  CharacterEventSFX _eventSfx = CharacterEventSFX::Default;
  bool _hasOwnMusic = false;
};

// A screen of its own for a ceremony.
template <class T>
class CeremonyViewController : public ViewControllerImplementation<T> {
 public:
  core::Event<> Closed;  // raised once, however the screen closes

  CeremonyViewController(const Services& services, T& view)
      : ViewControllerImplementation<T>(view), _services(services) {}

  void Destroy() override {
    ViewControllerImplementation<T>::Destroy();
    if (!std::exchange(_hasClosed, true)) Closed.Raise();
  }

 protected:
  const Services _services;

 private:
  bool _hasClosed = false;
};

class UnlockCeremonyView : public CanvasView {
 public:
  static UnlockCeremonyView& Create();
  core::Event<> Clicked;
};

// A ceremony outside of a bag. A touch closes it.
class UnlockCeremonyViewController final : public CeremonyViewController<UnlockCeremonyView> {
 public:
  using Start = std::function<UnlockCeremony&(theme::Parent parent)>;
  UnlockCeremonyViewController(const Services& services, Start start);

  void Destroy() override;

 protected:
  void Present() override;
  void Back() override;

 private:
  const Start _start;
  core::Ref<UnlockCeremony> _ceremony;
};

std::shared_ptr<UnlockCeremonyViewController> CreateNewCardViewController(const Services& services,
                                                                          BagItemPrizeData data);
std::shared_ptr<UnlockCeremonyViewController> CreateNewCharacterViewController(
    const Services& services, const std::string& characterId, const std::string& skinId = {});

}  // namespace ui
