#pragma once

#include "engine/core/text.h"
#include "platform/pages/page_graphics.h"

namespace platform::testing {

// Records what is drawn. Each character is 10 wide, and each line 20 high. As with the game's fonts, blanks
// alone have no width. The mark of right-to-left text is written as "<".
class TextGraphics final : public PageGraphics {
 public:
  std::vector<std::string> Calls;          // "aaa 8 8", "box 0 0 96 20"
  const render::Texture* Drawn = nullptr;  // the last picture
  core::Rect Visible{0, 0, 1e6f, 1e6f};

  float LineHeight(const RFont&) const override { return 20; }
  std::shared_ptr<const PageText> Measure(const std::string& text, const RFont&) const override {
    return std::make_shared<Text>(core::Replace(text, "\u200F", "<"));
  }
  bool IsVisible(const core::Rect& rect) const override { return rect.Overlaps(Visible); }
  void PushClip(const core::Rect& rect) override { Call("clip", rect); }
  void PopClip() override { Calls.push_back("pop"); }
  void DrawBox(const core::Rect& rect, const Fill&, const Corners&) override { Call("box", rect); }
  void DrawFrame(const core::Rect& rect, float, core::Color, const Corners&) override { Call("frame", rect); }
  void DrawLine(core::Vector2 from, core::Vector2 to, float, core::Color, Dash) override {
    Call("line", core::Rect::MinMax(from, to));
  }
  void DrawText(const PageText& text, core::Vector2 place, core::Color) override {
    Calls.push_back(static_cast<const Text&>(text).Written + Numbers({place.x, place.y}));
  }
  void DrawPolygon(const std::array<core::Vector2, 4>& corners, core::Color) override {
    Call("polygon", core::Rect::MinMax(corners[0], corners[2]));
  }
  void DrawPicture(const render::Texture& picture, const core::Rect& rect, const core::Rect& part) override {
    Drawn = &picture;
    Call("picture", rect);
    if (part.width > 0) Call("part", part);
  }

 private:
  struct Text final : PageText {
    explicit Text(const std::string& text)
        : PageText(core::IsBlank(text) ? 0 : float(text.size()) * 10), Written(text) {}
    const std::string Written;
  };
  static std::string Numbers(std::initializer_list<float> numbers) {
    std::ostringstream text;
    for (const float number : numbers) text << ' ' << number;
    return text.str();
  }
  void Call(const std::string& name, const core::Rect& rect) {
    Calls.push_back(name + Numbers({rect.x, rect.y, rect.width, rect.height}));
  }
};

}  // namespace platform::testing
