/*
 * Builds a row that shows one entry of a list between two arrow buttons. Setup and the arrows both
 * end in Select, which keeps the index within the list and writes the text, but only Step, which
 * the arrows call, raises Changed. Until Setup has run the list is empty and the arrows have
 * nothing to step through.
 */
#include "ui/kit/option_row.h"

#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

OptionRow& OptionRow::Create(theme::Parent parent, std::string name, std::string_view titleKey) {
  Image& row = theme::CreatePanel(parent, {873, Height}, theme::Row);
  row.GetObject().name = std::move(name);
  row.takesTouches = false;
  auto& options = row.GetObject().Add<OptionRow>();
  CreateLocalizedText(row, titleKey, theme::Strong(theme::Ink, 40).At(Align::Left))
      .GetRect()
      .Fill(28, 0, 520, 0);
  options._option = &theme::CreateText(row, "", theme::Strong(theme::Ink, 40));
  options._option->GetObject().name = "Option";
  theme::Pin(*options._option, {1, 0.5f}, {-260, 0}, {270, 90});
  const auto arrow = [&](const char* arrowName, const char* icon, float x, int32_t step) {
    auto& button = theme::CreateIconButton<AnimatedButton>(row, icon);
    button.GetObject().name = arrowName;
    button.Own(button.Clicked.Add([&options, step] { options.Step(step); }));
    return &theme::Pin(button, {1, 0.5f}, {x, 4}, {96, 84});
  };
  options._prev = arrow("Prev", "back", -452, -1);
  options._next = arrow("Next", "next", -68, 1);
  return options;
}

void OptionRow::Setup(std::vector<LocalizedString> options, int32_t selected, bool active) {
  _options = std::move(options);
  Select(selected);
  SetActive(active);
}

void OptionRow::SetActive(bool active) {
  for (const core::Ref<AnimatedButton>& arrow : {_prev, _next}) arrow->GetObject().SetActive(active);
}

void OptionRow::Step(int32_t by) {
  const auto count = int32_t(_options.size());
  const int32_t before = _curSel;
  // Adding `count` keeps the left side of % from being negative: with 3 options at index 0, a step
  // of -1 gives (0 - 1 + 3) % 3 = 2. Without wrapping, Select clamps the index, so a step past
  // either end raises no event.
  Select(wrapsAround && count > 0 ? (_curSel + by + count) % count : _curSel + by);
  if (_curSel != before) Changed(_curSel);
}

void OptionRow::Select(int32_t option) {
  // For an empty list the upper bound is 0 rather than -1, which keeps the bounds of clamp in
  // order.
  _curSel = std::clamp(option, 0, std::max(0, int32_t(_options.size()) - 1));
  Localizer::ApplyLocalization(_option.Get(),
                               _options.empty() ? LocalizedString() : _options[size_t(_curSel)]);
}

}  // namespace ui
