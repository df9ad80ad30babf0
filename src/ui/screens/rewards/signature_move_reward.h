#pragma once

#include "ui/screens/rewards/unlock_ceremony.h"

namespace ui {

// Celebrates a signature move that the player has won. Shows its champion and their signature.
class SignatureMoveRewardView : public CanvasView {
 public:
  // `characters` holds the champion's id or, if the champion has two forms, the ids of both. The first one
  // stands in front.
  static SignatureMoveRewardView& Create(const Services& services, std::span<const std::string> characters);

  core::Event<> GotItClicked, LearnMoreClicked;

  // `level` counts from 0.
  void SetupTexts(const LocalizedString& name, const LocalizedString& title, int32_t level);
  void SetupSignature(const assets::SpritePromise& sprite);
  void SetupButtons(bool enableLearnMore);

 private:
  core::Ref<RectTransform> _body;
  core::Ref<Text> _heading, _characterNameText, _characterTitleText, _levelText;
  core::Connection _loading;
};

class SignatureMoveRewardViewController final : public CeremonyViewController<SignatureMoveRewardView> {
 public:
  SignatureMoveRewardViewController(const Services& services, const std::string& signatureMoveId,
                                    bool enableLearnMore);

 protected:
  void Present() override;

 private:
  void OnGotIt() { SelfDismiss(); }
  void OnLearnMore();
  void OnLearned(ViewController&) { SelfDismiss(); }

  const std::string _characterId;
};

// `enableLearnMore` adds a button that leads to the move's progress. False if the player comes from there.
std::shared_ptr<SignatureMoveRewardViewController> CreateSignatureMoveRewardViewController(
    const Services& services, const std::string& signatureMoveId, bool enableLearnMore);

}  // namespace ui
