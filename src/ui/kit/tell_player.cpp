/*
 * Localizes a text with its tokens and hands the result to the scene's wireframe to show.
 */
#include "ui/kit/tell_player.h"

#include "ui/framework/scene_wireframe.h"

namespace ui {

void ShowToast(const Services& services, std::string_view textKey, Localizer::TokenList tokens,
               std::function<void()> faded) {
  services->Wireframe->ShowMessage(Localizer::Localize(textKey, tokens).Text, std::move(faded));
}

}  // namespace ui
