/*
 * Builds the scene objects of a page from its tree of object configurations. RenderPopup makes an
 * inactive canvas and a page rectangle on it. RenderObject then walks the tree from parent to
 * child: it sizes and places an object against its parent's rectangle, adds its contents and
 * passes the new rectangle on to the objects inside. What changes later is left to behaviours
 * attached on the way, which turn GIF frames, write countdowns and start videos. Countdown must be
 * set before RenderPopup, since labels read it while they are built. OfferButtons is filled by the
 * same call, and the pictures of the whole tree must be loaded by then.
 */
#include "platform/pages/native_popup_renderer.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/video/video_player.h"
#include "foundation/time/trusted_clock.h"

namespace platform {
namespace {

// Plays a GIF on its object's image.
class GifController final : public core::Behaviour {
 public:
  // Needs at least one frame, as Update indexes the list without asking. RenderObject adds the
  // controller for two or more.
  explicit GifController(std::vector<render::AnimationFrame> frames) : _frames(std::move(frames)) {}

 protected:
  void Update() override {
    _time += core::Time::Delta();
    if (_time < _frames[_currentFrame].seconds) return;
    // The clock restarts at zero, so an update passes one picture at most: with frames of 0.1 s,
    // an update of 0.25 s advances by one.
    _time = 0;
    _currentFrame = (_currentFrame + 1) % _frames.size();
    GetObject().Get<ui::Image>()->texture = _frames[_currentFrame].picture;
  }

 private:
  const std::vector<render::AnimationFrame> _frames;
  size_t _currentFrame = 0;
  float _time = 0;
};

// Writes how long a timer still runs.
class CountdownWriter final : public core::Behaviour {
 public:
  CountdownWriter(const TimerConfig& timer, std::chrono::seconds countdown, const PageLooks& looks,
                  core::SceneObject& element, std::vector<core::Ref<ui::Text>> texts)
      : _timer(timer),
        _countdown(countdown),
        _hurries(looks.HurriesTimers),
        _write(looks.WriteTimer),
        _element(&element),
        _texts(std::move(texts)) {}

 protected:
  void Update() override {
    const double exact = Left();
    // Cuts to whole seconds and stops at 0, so 59.7 is written as 59 and a timer that has run out
    // never shows a negative time.
    const std::chrono::seconds left(int64_t(std::max(exact, 0.)));
    // `_shown` starts empty, so the first update writes the texts in any case. Later ones write
    // when the whole second has changed.
    if (std::exchange(_shown, left) != left)
      for (const auto& text : _texts)
        text->SetText(_timer.IsPlain ? std::to_string(left.count()) : _write(left));
    // Hides the object that holds the label, with its picture and everything inside it, not just
    // the text.
    if (exact <= 0 && _timer.HidesAtEnd) _element->SetActive(false);
  }

 private:
  // An end date takes precedence over the countdown. If timers hurry, 10.4 s left become 10 - 1 =
  // 9, and the timer counts as ended once less than 2 s remain.
  double Left() {
    if (_timer.EndDateTime) {
      const std::chrono::duration<double> left = *_timer.EndDateTime - foundation::AppDateTime::UtcNow();
      return _hurries ? std::floor(left.count()) - 1 : left.count();
    }
    // The countdown starts at the first update, not in the constructor, because the page is built
    // on an inactive canvas and may be shown much later.
    if (!_start) _start = core::Time::UnscaledNow();
    // Rounds the elapsed time rather than the rest. Half a second into a countdown of 60 this
    // gives 60, where 59.5 would be cut to 59.
    return double(_countdown.count()) - std::floor(core::Time::UnscaledNow() - *_start);
  }

  const TimerConfig _timer;
  const std::chrono::seconds _countdown;
  const bool _hurries;
  const std::function<std::string(std::chrono::seconds)> _write;
  std::optional<double> _start;
  std::optional<std::chrono::seconds> _shown;
  const core::Ref<core::SceneObject> _element;
  const std::vector<core::Ref<ui::Text>> _texts;
};

// Plays a video while it is visible.
class PageVideo final : public core::Behaviour {
 public:
  // The handlers are added here, before OnEnable asks for the preparation, so they also hear the
  // outcome of the first one.
  explicit PageVideo(video::VideoPlayer& player) : _player(&player) {
    Own(player.PrepareCompleted.Add([](video::VideoPlayer& ready) { ready.Play(); }));
    Own(player.ErrorReceived.Add([](video::VideoPlayer& failed, const std::string& reason) {
      logging::Warning("A page's video {source} can't be shown: {reason}", {failed.source, reason});
    }));
  }

 protected:
  // Playing follows from preparing: the handler of PrepareCompleted calls Play. This happens anew
  // each time the object is enabled.
  void OnEnable() override { _player->Prepare(); }

 private:
  const core::Ref<video::VideoPlayer> _player;
};

ui::RectTransform& CreateFilling(std::string name, ui::RectTransform& parent) {
  ui::RectTransform& rect = ui::RectTransform::Create(std::move(name), &parent);
  rect.Fill();
  return rect;
}

void AddVideo(ui::RectTransform& parent, const std::string& url) {
  ui::RectTransform& panel = CreateFilling("Panel", parent);
  auto& image = panel.GetObject().Add<ui::Image>();
  // The panel covers its whole parent, so it leaves touches to what lies beneath it.
  image.takesTouches = false;
  // The image and the player share this texture: the player draws into it and the image shows it.
  image.texture = std::make_shared<render::Texture>(1500, 800);
  auto& player = panel.GetObject().Add<video::VideoPlayer>();
  player.source = url;
  player.texture = image.texture;
  panel.GetObject().Add<PageVideo>(player);
}

// Limits keep the proportions. The limit of the width is applied last.
core::Vector2 SizeOf(const ObjectConfig& object, core::Vector2 parent) {
  // Within returns 0 for negative lengths, and the checks below take a limit of 0 as no limit.
  const core::Vector2 wanted{object.X.Size.Within(parent.x), object.Y.Size.Within(parent.y)};
  const core::Vector2 most{object.X.MaxSize.Within(parent.x), object.Y.MaxSize.Within(parent.y)};
  core::Vector2 size = wanted;
  // For 400 by 200 wanted and a height of at most 100, the width becomes 400 / 200 * 100 = 200.
  // The division is sound, since a limit above 0 and below the wanted height means that height
  // isn't 0.
  if (most.y > 0 && most.y < wanted.y) size = {std::trunc(wanted.x / wanted.y * most.y), most.y};
  if (most.x > 0 && most.x < wanted.x) size = {most.x, std::trunc(wanted.y / wanted.x * most.x)};
  return size;
}

// Unlike other colours of a page, those of shadows may be half-transparent: #00000080.
core::Color ShadowColorOf(const std::string& text) {
  // Colours that can't be read become transparent, so the label is still drawn, with a shadow that
  // isn't seen.
  return (text.starts_with('#') ? core::Color::ParseHex(text) : CssValueParser::TryGetColor(text))
      .value_or(core::Color::Clear);
}

}  // namespace

// Leaves out days, hours and minutes that are zero but always writes the seconds: 90061 s give "1d
// 1h 1m 1s", 86405 s give "1d 5s" and 0 s give "0s".
std::string FormatTimer(std::chrono::seconds left) {
  using std::chrono::days, std::chrono::hours, std::chrono::minutes, std::chrono::seconds;
  std::string text;
  // Takes the whole units out of `left` and keeps the remainder for the next call, so the units
  // must go from the largest to the smallest.
  const auto take = [&](auto unit, const char* name) {
    if (const auto whole = left / unit; whole > 0) text += std::to_string(whole) + name;
    left %= unit;
  };
  take(days(1), "d ");
  take(hours(1), "h ");
  take(minutes(1), "m ");
  return text + std::to_string(left.count()) + "s";
}

core::SceneObject& NativePopupRenderer::RenderPopup(const std::list<ObjectConfig>& objects, CssCanvas view) {
  ui::Canvas& canvas = ui::Canvas::Create("Popup canvas", _looks.SortingOrder);
  // Done before the page is filled, so that nobody sees it half built. The caller activates the
  // canvas.
  canvas.GetObject().SetActive(false);
  canvas.GetObject().Add<ui::TouchArea>();

  ui::RectTransform& page = ui::RectTransform::Create("Page", &canvas.GetRect());
  const core::Vector2 size{float(view.Width), float(view.Height)};
  page.SetSize(size);
  // The canvas keeps this function for later changes of its size, long after this call. It
  // therefore copies `size`, while `canvas` and `page` refer to the scene's own objects.
  const auto fit = [&canvas, &page, size] {
    const core::Vector2 room = canvas.GetRect().Size();
    // The smaller ratio keeps the whole page visible: 1000 by 2000 in a room of 500 by 1500 is
    // scaled by min(0.5, 0.75) = 0.5.
    page.SetLocalScale(core::Vector3::One * std::min(room.x / size.x, room.y / size.y));
  };
  // The handler below hears later changes only, so the first fit is made here.
  fit();
  canvas.Own(canvas.GetRect().Resized.Add(fit));
  for (const ObjectConfig& object : objects) RenderObject(page, object);
  return canvas.GetObject();
}

void NativePopupRenderer::RenderObject(ui::RectTransform& parent, const ObjectConfig& object) {
  ui::RectTransform& rect =
      ui::RectTransform::Create(object.TagName.empty() ? "object" : object.TagName, &parent);
  const core::Vector2 room = parent.Size();
  core::Vector2 size = SizeOf(object, room);
  core::SceneObject& drawn = rect.GetObject();
  if (object.Image) {
    const std::vector<render::AnimationFrame>& frames = _pictures.at(object.Image->Location);
    const std::shared_ptr<render::Texture>& picture = frames.front().picture;
    drawn.Add<ui::Image>().texture = picture;
    // The controller gets its own copy of the frames, so the GIF goes on after the renderer's
    // pictures are gone.
    if (frames.size() > 1) drawn.Add<GifController>(frames);
    // Replaces the height from SizeOf, its limit included: a picture of 200 by 100 in an object
    // 300 wide gets a height of 150.
    if (object.Image->KeepRatio)
      size.y = std::trunc(float(picture->Height()) / float(picture->Width()) * size.x);
  }
  rect.SetAnchors({0, 1}, {0, 1});
  rect.SetSize(size);
  // Places count from the parent's upper left corner to the object's, while the offset is that of
  // the object's middle, with y pointing up. An object of 100 by 40 at 20, 10 gets the offset 70,
  // -30.
  rect.SetOffset({object.X.PlaceWithin(room.x, size.x) + size.x / 2,
                  -object.Y.PlaceWithin(room.y, size.y) - size.y / 2});
  rect.SetLocalRotation(core::Quaternion::AngleAxis(object.Rotation, core::Vector3::Forward));

  // AddButton checks whether the object has an image, so the picture must have been added by now.
  if (object.Button) AddButton(drawn, *object.Button);
  if (object.VideoUrl) AddVideo(rect, *object.VideoUrl);
  if (object.Label) AddLabel(rect, *object.Label);
  // An unknown key is logged, and the rest of the page is still drawn.
  if (object.Custom) {
    const std::string key = object.Custom->CustomRendererKey();
    if (const auto found = _looks.CustomRenderers.find(key); found != _looks.CustomRenderers.end())
      found->second(*object.Custom, rect);
    else
      logging::Error("Nothing draws a page's elements with the custom renderer \"{key}\"", {key});
  }
  // Objects inside read this rectangle's size as their room, so they must come after SetSize.
  for (const ObjectConfig& inside : object.Objects) RenderObject(rect, inside);
  // Comes after the objects inside, so that the description lies over them too.
  if (DebugMode) Describe(rect, object);
}

// Writes an object's configuration on top of it, for debugging. Texts need no such description.
void NativePopupRenderer::Describe(ui::RectTransform& drawn, const ObjectConfig& object) {
  const auto& viewer = drawn.GetObject().Add<ObjectConfigViewer>(object);
  // The objects made for plain text have no tag name. They get the component but no text.
  if (object.TagName.empty()) return;
  ui::Text& text = CreateFilling("config", drawn).GetObject().Add<ui::Text>();
  ui::TextStyle style;
  style.size = 17;
  style.lineSpacing = 0.8f;
  style.wrap = ui::TextStyle::Wrap::Early;
  style.cut = false;
  style.align = ui::Align::Left;
  style.verticalAlign = ui::VerticalAlign::Top;
  text.SetStyle(style);
  text.SetTags(false);
  text.look = {.fill = core::Color::White, .outline = 3, .outlineColor = core::Color::Black};
  text.SetText(viewer.ToString());
}

// Returns the 2 of "main-trigger-offer-2". "trigger-offer-2" may stand anywhere in the name, as words of its
// own.
static std::optional<int32_t> OfferNumberIn(std::string_view name) {
  constexpr std::string_view kOffer = "trigger-offer-";
  // A position past the end counts as outside a word, so the name may end right after the number.
  // The cast keeps bytes above 127 from reaching std::isalnum as negative values, which it doesn't
  // accept.
  const auto isInWord = [&](size_t at) {
    return at < name.size() && (std::isalnum(uint8_t(name[at])) || name[at] == '_');
  };
  // A match that fails the checks doesn't end the search: "trigger-offer-x trigger-offer-3" still
  // gives 3.
  for (size_t start = 0; (start = name.find(kOffer, start)) != name.npos; ++start) {
    const size_t number = start + kOffer.size(),
                 end = std::min(name.find_first_not_of("0123456789", number), name.size());
    // Asks for at least one digit and for no letter, digit or underscore on either side. A hyphen
    // is allowed, so "main-trigger-offer-2" fits, but "xtrigger-offer-2" and "trigger-offer-2b"
    // don't.
    if (end > number && !isInWord(end) && (start == 0 || !isInWord(start - 1)))
      return core::ParseNumber<int32_t>(name.substr(number, end - number));
  }
  return std::nullopt;
}

void NativePopupRenderer::AddButton(core::SceneObject& object, const ButtonConfig& config) {
  ui::Button& button = _looks.AddButton(object);
  // Without a picture the object has nothing that could be touched, so it gets an invisible area
  // for that.
  if (!object.Get<ui::Image>()) object.Add<ui::TouchArea>();
  // Leaves before the button is entered in OfferButtons, so enabling an offer later doesn't wake a
  // button that the page disabled.
  if (config.Disabled) return button.SetInteractable(false);
  std::string link = config.Event;
  if (!config.Name.empty()) {
    const auto offer = OfferNumberIn(config.Name);
    if (!offer) return;
    // If several buttons carry the same offer number, the last one drawn holds the entry.
    OfferButtons[*offer] = &button;
    link = "popuptool://buyoffer?offerIndex=" + std::to_string(*offer);
  }
  // Copies the callback and the link instead of capturing `this`, because the button outlives the
  // renderer.
  button.Own(button.Clicked.Add([onClick = _onClick, link] { onClick(link); }));
}

void NativePopupRenderer::AddLabel(ui::RectTransform& parent, const LabelConfig& label) const {
  // Collects each text that a countdown must rewrite: the label itself and, if there is one, the
  // shadow below it.
  std::vector<core::Ref<ui::Text>> texts;
  const auto& shadow = label.TextShadow;
  const core::Color shadowColor = shadow ? ShadowColorOf(shadow->Color) : core::Color::Clear;
  constexpr float kShadowWidth = 2;  // our pixels for each pixel in a style
  // A shadow that is moved aside is a second text in the shadow's colour, created first so that it
  // lies behind the label.
  if (shadow && !shadow->Outline && shadow->Size != core::Vector2()) {
    ui::Text& below = AddText(parent, label, shadowColor);
    // Styles count y downwards and the UI upwards, so a shadow of 1, 2 is moved by 2, -4.
    below.GetRect().SetOffset(core::Vector2{shadow->Size.x, -shadow->Size.y} * kShadowWidth);
    texts.push_back(&below);
  }
  ui::Text& text = AddText(parent, label, label.Color);
  if (shadow && shadow->Outline) {
    constexpr float kWidestOutline = 0.09f;  // share of the font's size, which may be small on this screen
    // For a shadow of 1 and a font of 20 this is min(2, 1.8) = 1.8. It replaces the outline that
    // AddText gives bold labels.
    text.look.outline = std::min(shadow->Size.x * kShadowWidth, label.Font.Size * kWidestOutline);
    text.look.outlineColor = shadowColor;
  }
  texts.push_back(&text);
  if (!label.Timer) return;
  // A timer with neither an end date nor a countdown has nothing to write. It counts as ended, so
  // its object is hidden at once if the page asks for that.
  if (label.Timer->EndDateTime || Countdown.count() > 0)
    text.GetObject().Add<CountdownWriter>(*label.Timer, Countdown, _looks, parent.GetObject(),
                                          std::move(texts));
  else if (label.Timer->HidesAtEnd)
    parent.GetObject().SetActive(false);
}

ui::Text& NativePopupRenderer::AddText(ui::RectTransform& parent, const LabelConfig& label,
                                       core::Color color) const {
  ui::RectTransform& rect = CreateFilling(label.Timer ? "timer" : "label", parent);
  ui::Text& text = rect.GetObject().Add<ui::Text>();
  ui::TextStyle style;
  const auto family = _looks.Fonts.find(label.Font.Family);
  // Falls back from the label's family to "default" and, if that is missing too, to the font that
  // a new TextStyle has.
  const auto font = family == _looks.Fonts.end() ? _looks.Fonts.find("default") : family;
  if (font != _looks.Fonts.end()) style.font = font->second;
  // Whole sizes of at least 1: 17.8 becomes 17 and 0.4 becomes 1.
  style.size = std::max(1.f, std::trunc(label.Font.Size));
  style.wrap = ui::TextStyle::Wrap::Early;
  // A long text may shrink to a tenth of its size. With 1 it keeps its full size.
  style.leastScale = _looks.ShrinkLabels ? 0.1f : 1;
  style.cut = false;
  style.align = label.HorizontalAlignment;
  style.verticalAlign = label.VerticalAlignment;
  text.SetStyle(style);
  text.SetTags(false);
  text.look.fill = color;
  if (label.Font.Bold) {  // there is no bold font, so an outline thickens the letters
    // A font size of 40 gets an outline of 1 in the text's own colour.
    text.look.outline = style.size / 40;
    text.look.outlineColor = color;
  }
  text.SetText(label.Text);
  return text;
}

}  // namespace platform
