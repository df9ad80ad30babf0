#include <benchmark/benchmark.h>

#include "engine/core/frame.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painter.h"
#include "ui/kit/popup/generic_popup.h"

namespace ui {
namespace {

// Creates a popup, records how it looks, and closes it, without the driver's share.
void ShowAPopup(benchmark::State& state) {
  using Make = GenericPopupFactory;
  render::Device device({.title = "bench"});
  core::Frame::Reset();
  render::RenderTarget picture(16, 32, render::Format::Rgba8, false);
  for (auto _ : state) {
    const auto popup = core::Make<GenericPopupViewController>();
    popup->SetupTwoButtons(
        {LocalizedString("Leave the match?"), LocalizedString("Your opponent wins if you leave now.")},
        Make::CreateCancelButton(LocalizedString("No")),
        Make::CreateConfirmButton(LocalizedString("Yes"), nullptr), Make::CreateCloseButton());
    popup->TView().Canvas().DrawLayer(picture);  // drawn before the entrance, which starts transparent
    popup->PresentImplementation();
    popup->Close();
    popup->Destroy();
    core::Graveyard::Empty();
  }
  core::Frame::Reset();
}
BENCHMARK(ShowAPopup)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ui
