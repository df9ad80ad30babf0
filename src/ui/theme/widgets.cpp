/*
 * Builds the stock widgets: each call makes objects below a parent, dresses them with surfaces and
 * letterings, and hands back references to what callers change later. Most pieces come from
 * CreatePanel, CreateIcon and CreateText, which share Create, and are then placed by anchors and
 * offsets. The bodies in `detail` make only a button's looks and return its rectangle, so that the
 * header's templates can add the button type that is wanted to the same object. Later calls find
 * parts again through the hierarchy: CaptionOf looks for a text, IconOf for a child named "icon".
 * Tabs, switches and page rooms also bring behaviours of their own, which need their pieces to
 * exist first.
 */
#include "ui/theme/widgets.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace ui::theme {
namespace {

// The component is added last, to an object that already has its parent and its size.
template <class T>
T& Create(std::string name, Parent parent, core::Vector2 size) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
  rect.SetSize(size);
  return rect.GetObject().Add<T>();
}

// Stretches a piece across its parent, `from` above the parent's lower edge or below its upper one.
template <class T>
T& PinToBottom(T& piece, float margin, float from, float height) {
  RectOf(piece).SetAnchors({0, 0}, {1, 0});
  // With a margin of 18, `from` 22 and a height of 80, the piece ends 18 short of both sides and
  // spans 22 to 102 above the lower edge.
  RectOf(piece).SetOffsets({margin, from}, {-margin, from + height});
  return piece;
}
template <class T>
T& PinToTop(T& piece, float margin, float from, float height) {
  RectOf(piece).SetAnchors({0, 1}, {1, 1});
  // Offsets count upwards from the anchor, so distances below the upper edge are negative: `from`
  // 8 and a height of 154 give -162 to -8.
  RectOf(piece).SetOffsets({margin, -from - height}, {-margin, -from});
  return piece;
}

// Faint slanting stripes over a background. They take no touches, so they don't get in the way of
// what lies below.
class Stripes : public Visual {
 public:
  CLONEABLE(Stripes)
  Stripes() { takesTouches = false; }

 protected:
  void Paint(Painter& painter) override {
    const core::Rect area = Area();
    // The lean grows with the height: an area 1000 high leans by 240. Stripes 80 wide start every
    // 160, which leaves gaps as wide as the stripes.
    const float lean = area.height * 0.24f, width = 80;
    const Surface stripe = Surface(core::Color::White.WithAlpha(0.025f)).Slant(lean, lean);
    painter.PushClip(area);
    // Starts half a lean before the left edge and goes on half a lean past the right one, to make
    // up for the slant. The clip cuts off what sticks out.
    for (float x = area.x - lean / 2; x < area.XMax() + lean / 2; x += 2 * width)
      painter.Draw({x, area.y, width, area.height}, stripe, color);
    painter.PopClip();
  }
};

// Changes its look smoothly, but not in the frame in which it appears.
class Tab : public Toggle {
 public:
  CLONEABLE(Tab)

 protected:
  void OnEnable() override {
    // Noted before the base class runs, so that a ShowState called from there already finds the
    // right frame.
    _appearedIn = core::Time::FrameCount();
    Toggle::OnEnable();
  }

  void ShowState() override {
    // A tween still under way would go on writing the share and fight the new one. The new one
    // starts from the share reached so far, so a tab switched back at 0.4 moves on from 0.4
    // without a jump.
    core::Tween::KillAll(*this);
    const float to = IsOn() ? 1 : 0;
    if (!IsRunning() || _appearedIn == core::Time::FrameCount()) return Show(to);
    // `from` is a copy, because Show overwrites _share at every step; reading the member instead
    // would add up the progress again and again.
    core::Tween::Run(*this, 0.2f, [this, from = _share, to](float progress) {
      Show(core::LerpUnclamped(from, to, progress));
    });
  }

 private:
  // Shows how far the tab is from being off (0) to being on (1).
  void Show(float share) {
    constexpr float lower = 12;  // how much lower the tabs are that are off
    _share = share;
    // Mixes the fills of both surfaces at one place of their gradients. Taking places 0 and 1
    // gives the two ends of the tab's new gradient.
    const auto color = [&](float place) {
      return core::Lerp(TabOff.fill.At(place), TabOn.fill.At(place), share);
    };
    Image& ground = *GetObject().Get<Image>();
    ground.surface = Surface({color(0), color(1)}, TabOn.radii[0]);
    // Makes up for the height that is lost: a tab that is off is 84 high and gets 6 on each side,
    // so it can still be touched over 96.
    ground.touchMargin = lower / 2 * (1 - share);
    RectTransform& rect = ground.GetRect();
    // The difference of the horizontal offsets is the present size delta, so the width stays as it
    // is, even for a tab stretched by its anchors.
    rect.SetSizeDelta({rect.OffsetMax().x - rect.OffsetMin().x, LeastTouch - lower * (1 - share)});
    CaptionOf(*this).look.fill = core::Lerp(Pale, Rgb(0x1558C8), share);
  }

  int64_t _appearedIn = -1;
  float _share = 0;
};

// Changes at once, without a tween: swaps the track's surface and moves the knob to the other end.
class Switch : public Toggle {
 public:
  CLONEABLE(Switch)
  Surface on;

 protected:
  void ShowState() override {
    GetObject().Get<Image>()->surface = IsOn() ? on : SwitchOff;
    // The knob is assigned only after the component has been added, so it can be null here. Its
    // centre stays 38 from the end it hangs on: in a track 164 wide, that is at 126 when on and at
    // 38 when off.
    if (mark) Pin(*mark, {IsOn() ? 1.f : 0.f, 0.5f}, {IsOn() ? -38.f : 38.f, 0}, {84, 84});
  }
};

// Holds its rectangle at the parent's width, up to a limit. Fit can be called any number of times,
// as it computes the width afresh from the parent.
class PageRoom : public core::Behaviour {
 public:
  void Fit() {
    constexpr float tablet = 1500;  // at 4:3
    RectTransform& rect = RectOf(*this);
    // The anchors span the parent's height, so a height of 0 means all of it. A parent 1200 wide
    // gives 1200; one of 2400 gives 1500, with 450 left free on both sides.
    rect.SetSizeDelta({std::min(RectTransform::Of(rect.Parent())->Size().x, tablet), 0});
  }
};

}  // namespace

// The widget must lie on a RectTransform, since the result is dereferenced without a check.
RectTransform& RectOf(const core::Behaviour& widget) { return *RectTransform::Of(&widget.GetTransform()); }

RectTransform& CreatePageRoom(Parent parent) {
  RectTransform& rect = RectTransform::Create("PageRoom", &parent.transform);
  rect.SetAnchors({0.5f, 0}, {0.5f, 1});
  auto& room = rect.GetObject().Add<PageRoom>();
  room.Fit();  // screens measure their room while they are being built
  // The width is a computed number, not an anchor, so it has to be computed again whenever the
  // parent changes its size.
  RectTransform::Of(&parent.transform)->Resized.Add<&PageRoom::Fit>(&room);
  return rect;
}

Image& CreatePanel(Parent parent, core::Vector2 size, const Surface& surface) {
  Image& panel = Create<Image>("panel", parent, size);
  panel.surface = surface;
  return panel;
}

// The name "icon" is what IconOf searches for, so it must not change. Touches go through to the
// button or panel below.
Image& CreateIcon(Parent parent, std::string_view sprite, float size) {
  Image& icon = Create<Image>("icon", parent, {size, size});
  icon.sprite = Sprites::Find(sprite);
  icon.preserveAspect = true;
  icon.takesTouches = false;
  return icon;
}

// Two panels: the outer one draws the frame, the inner one masks what is put on it. The inner one
// is returned, so to move or resize the whole picture, move the returned panel's parent.
Image& CreateStage(Parent parent, core::Vector2 size, const Surface& frame) {
  Image& panel = CreatePanel(parent, size, frame);
  panel.takesTouches = false;
  // The inner corner is rounder by less, exactly the border's width, so both curves run in
  // parallel: a radius of 28 with a border of 6 leaves 22.
  Image& stage = CreatePanel(panel, {}, Surface(core::Color::Clear, frame.radii[0] - frame.border));
  stage.color = core::Color::Clear;
  stage.GetRect().Fill(frame.border, frame.border, frame.border, frame.border);
  stage.GetObject().Add<ShapeMask>();
  return stage;
}

// The size is left empty because Fill ties the text to its parent's edges; callers narrow it with
// another Fill or Pin it.
Text& CreateText(Parent parent, std::string_view words, const Lettering& lettering) {
  Text& text = Create<Text>("text", parent, {});
  text.GetRect().Fill();
  Dress(text, lettering);
  text.SetText(words);
  return text;
}

// Keeps the shape and the caption's size, and changes only colours: a price button made with a
// radius of 24 still has 24 afterwards. Buttons without an image or a caption are allowed; hidden
// captions are dressed too.
void Dress(Button& button, const ButtonStyle& style) {
  const core::SceneObject& object = button.GetObject();
  if (auto* image = object.Get<Image>()) image->surface = ButtonSurface(style, image->surface.radii[0]);
  if (auto* caption = object.GetInChildren<Text>(core::Including::Inactive)) {
    caption->look.outlineColor = style.line;
    caption->look.shadowColor = style.line.WithAlpha(0.75f);
  }
}

// There must be a text on the widget or below it, hidden or not, as the result is dereferenced.
Text& CaptionOf(const core::Behaviour& widget) {
  return *widget.GetObject().GetInChildren<Text>(core::Including::Inactive);
}

// Looks only at direct children. On a wallet it therefore finds the icon of the goods and not the
// plus sign, which lies one level deeper. A widget without such a child must not be passed.
Image& IconOf(const core::Behaviour& widget) {
  return *widget.GetTransform().Find("icon")->GetObject().Get<Image>();
}

namespace detail {

// The caption is inset by 24 at the sides and by 8 above and below. Fill takes its distances in
// the order left, bottom, right, top.
RectTransform& CreateButtonBody(Parent parent, std::string_view text, const ButtonStyle& style) {
  Image& body = CreatePanel(parent, {426, ButtonHeight}, ButtonSurface(style));
  CreateText(body, text, Caption(style).Capitals()).GetRect().Fill(24, 8, 24, 8);
  return body.GetRect();
}

RectTransform& CreateIconButtonBody(Parent parent, std::string_view icon, const ButtonStyle& style) {
  Image& body = CreatePanel(parent, {LeastTouch, LeastTouch}, ButtonSurface(style));
  CreateIcon(body, icon, 70);
  return body.GetRect();
}

RectTransform& CreateCloseBody(Parent parent) {
  Image& body = CreatePanel(parent, {}, Surface(Tone::Red.Fill(), 34).Border(6).Gloss(0.2f));
  CreateIcon(body, "cross", 70);
  // The centre lies 24 inside the corner and the button is 104 wide, so it sticks out of the popup
  // by 28 above and to the right. Pin also sets the size, which is why the panel is created
  // without one.
  return Pin(body, {1, 1}, {-24, -24}, {104, 104}).GetRect();
}

RectTransform& CreateWalletBody(Parent parent, std::string_view icon, std::string_view amount) {
  Image& pill = CreatePanel(parent, {318, 64}, Chip);
  // The pill is 64 high; 16 more on each side make it 96 for touches.
  pill.touchMargin = (LeastTouch - 64) / 2;
  // The icon reaches from 24 outside the pill to 52 inside it, and the amount starts at 60. On the
  // right the plus begins 59 before the edge and the amount ends 76 before it. Changing one of
  // these sizes means changing the text's insets too.
  Pin(CreateIcon(pill, icon), {0, 0.5f}, {14, 0}, {76, 76});
  CreateText(pill, amount, Strong().At(Align::Right)).GetRect().Fill(60, 0, 76, 0);
  Image& plus =
      Pin(CreatePanel(pill, {}, ButtonSurface(ButtonStyle::Green, 20)), {1, 0.5f}, {-30, 4}, {58, 56});
  // The plus is only a picture. The button sits on the pill, so touches must reach that.
  plus.takesTouches = false;
  CreateIcon(plus, "plus", 44);
  return pill.GetRect();
}

RectTransform& CreatePriceBody(Parent goods, std::string_view price, const ButtonStyle& style) {
  // Spans 22 to 102 above the lower edge, which fits under the name strip that CreateGoods starts
  // at 112.
  Image& body = PinToBottom(CreatePanel(goods, {}, ButtonSurface(style, 24)), 18, 22, 80);
  CreateText(body, price, Caption(style, 44).Capitals()).GetRect().Fill(12, 4, 12, 4);
  return body.GetRect();
}

}  // namespace detail

Image& CreateLabel(Parent parent, std::string_view icon, std::string_view text, const Surface& surface) {
  Image& label = CreatePanel(parent, {240, 64}, surface);
  label.takesTouches = false;
  if (surface.fill.IsClear()) label.color = core::Color::Clear;  // otherwise drawn as a plain box
  // The row arranges icon and text, so neither is pinned or filled here.
  label.GetObject().Add<ui::Row>(StackStyle{.spacing = 10, .padding = Padding::Sides(20, 0)});
  CreateIcon(label, icon, 50);
  CreateText(label, text, Strong(core::Color::White, 36));
  return label;
}

Image& CreateBadge(Parent parent, std::string_view text) {
  // The centre lies 12 inside the corner, so a badge of 60 sticks out by 18 on both sides.
  Image& badge = Pin(CreatePanel(parent, {}, Badge), {1, 1}, {-12, -12}, {60, 60});
  badge.takesTouches = false;
  CreateText(badge, text, Strong(core::Color::White, 34)).GetRect().Fill(8, 0, 8, 0);
  return badge;
}

Image& CreatePill(Parent parent, std::string_view text, const Tone& tone) {
  Image& pill = CreatePanel(parent, {240, 60}, {});
  pill.takesTouches = false;
  CreateText(pill, text, Strong(core::Color::White, 36)).GetRect().Fill(20, 0, 20, 0);
  // Comes last, because DressPill looks up the text through CaptionOf. It also gives the pill its
  // surface, which is empty until then.
  DressPill(pill, tone);
  return pill;
}

// Text on bright colours is dark.
static bool IsBright(core::Color ground) {
  // Green weighs most and blue least, as for the eye: full yellow reaches 0.93 and full green
  // 0.72, both bright, while full red has 0.21 and full blue 0.07.
  return 0.21f * ground.r + 0.72f * ground.g + 0.07f * ground.b > 0.6f;
}

void DressPill(Image& pill, const Tone& tone) {
  pill.surface = PillSurface(tone);
  // The middle between the tone's light and dark colour decides for the whole pill. Only the look
  // is replaced, so a text keeps its size and alignment when a pill is dressed again.
  CaptionOf(pill).look =
      (IsBright(core::Lerp(tone.light, tone.dark, 0.5f)) ? Strong(core::Lerp(tone.line, Shade, 0.2f))
                                                         : Caption(tone, CaptionOf(pill).Style().size))
          .look;
}

core::Color ReadableOn(const Image& ground, const core::Behaviour& widget) {
  const Fill& fill = ground.surface.fill;
  // Finds where along the gradient the widget's centre lies. Both rectangles must have their final
  // places before the call; the colour doesn't follow when they move later.
  const float place = fill.PlaceOf(RectOf(widget).WorldRect().Center(), ground.GetRect().WorldRect());
  return IsBright(fill.At(place)) ? Ink : core::Color::White;
}

Image& CreateHeading(Parent parent, std::string_view text, const Tone& tone) {
  Image& strip = CreatePanel(parent, {1013, 104}, Surface(Night.WithAlpha(0.62f), 28));
  Surface colored = Surface(tone.Fill()).Slant(0, 34);
  // Two corners share the strip's radius of 28, the other two stay sharp.
  colored.radii = {28, 0, 28, 0};
  Image& name = CreatePanel(strip, {}, colored);
  name.GetRect().SetAnchors({0, 0}, {0, 1});
  // With the pivot on the left edge, the plate grows to the right when it is fitted to its text.
  // The width of 400 below is only a start.
  name.GetRect().SetPivot({0, 0.5f});
  name.GetRect().SetOffsets({0, 0}, {400, 0});
  name.GetObject().Add<ui::Row>(StackStyle{.padding = {.left = 36, .right = 54}});
  name.GetRect().FitContent(true, false);
  CreateText(name, text, Title(54).Capitals());
  return strip;
}

Bar& CreateProgressBar(Parent parent, const Tone& tone) {
  Bar& bar = Create<Bar>("bar", parent, {420, 52});
  bar.takesTouches = false;
  bar.track = BarTrack();
  bar.filling = BarFilling(tone);
  bar.full = BarFilling(Tone::Green);
  return bar;
}

Toggle& CreateTab(Parent parent, std::string_view text) {
  Image& tab = CreatePanel(parent, {330, LeastTouch}, TabOff);
  CreateText(tab, text, Strong(Pale, 46).Capitals()).GetRect().Fill(20, 0, 20, 0);
  // Added after the image and the caption, since showing a tab's state dereferences both.
  return tab.GetObject().Add<Tab>();
}

Toggle& CreateSwitch(Parent parent, const Surface& on) {
  Image& track = CreatePanel(parent, {164, 76}, SwitchOff);
  // The track is 76 high, so 10 on each side make 96. The knob, at 84, stands out of the track by
  // 4 above and below.
  track.touchMargin = 10;
  Image& knob = CreatePanel(track, {84, 84}, Knob);
  knob.takesTouches = false;
  Switch& toggle = track.GetObject().Add<Switch>();
  toggle.on = on;
  toggle.mark = &knob;
  // A new switch is on. The surface and the knob are set before, so that they are there when the
  // state is shown.
  toggle.SetOn(true);
  return toggle;
}

Slider& CreateSlider(Parent parent) {
  // The touch area takes the touches over its full height of 96, while the track is only 28 high:
  // 96 less 34 above and below. The visible pieces therefore take none.
  TouchArea& body = Create<TouchArea>("slider", parent, {600, LeastTouch});
  Image& track = CreatePanel(body, {}, BarTrack());
  Image& filling = CreatePanel(track, {}, BarFilling(Tone::Blue));
  Image& knob = CreatePanel(body, {72, 72}, Knob);
  track.GetRect().Fill(0, 34, 0, 34);
  filling.GetRect().Fill(4, 4, 0, 4);
  for (Image* piece : {&track, &filling, &knob}) piece->takesTouches = false;
  Slider& slider = body.GetObject().Add<Slider>();
  slider.filling = &filling.GetRect();
  slider.handle = &knob.GetRect();
  slider.SetRange(0, 1);
  return slider;
}

InputField& CreateInputField(Parent parent, std::string_view placeholder) {
  Image& body = CreatePanel(parent, {800, 110}, Field);
  // Text and hint get the same size, alignment and insets, so the hint stands exactly where the
  // typed words will appear.
  const auto write = [&](std::string_view words, core::Color color) -> Text& {
    Text& text = CreateText(body, words, Plain(color, 44).At(Align::Left));
    text.GetRect().Fill(36, 0, 36, 0);
    return text;
  };
  Text &text = write("", core::Color::White), &hint = write(placeholder, Pale.WithAlpha(0.7f));
  // The caret is a child of the text, so its position counts from there. It starts disabled.
  Image& caret = CreatePanel(text, {4, 56}, Surface(core::Color::White));
  caret.takesTouches = false;
  caret.SetEnabled(false);
  InputField& field = body.GetObject().Add<InputField>();
  field.text = &text;
  field.placeholder = &hint;
  field.caret = &caret;
  return field;
}

Image& CreatePortrait(Parent parent, std::string_view sprite, float size, const Tone& tone) {
  // Radius and border grow with the size: at 132 they are about 25 and 6.
  Image& portrait = CreatePanel(parent, {size, size}, Surface(tone.Fill(), size * 0.19f));
  portrait.sprite = Sprites::Find(sprite);
  // The border lies over the picture.
  Image& border = portrait.GetObject().Add<Image>();
  border.surface = Surface(core::Color::Clear, size * 0.19f).Border(size * 0.045f);
  return portrait;
}

StatLine CreateStat(Parent parent, std::string_view name, const Tone& tone, core::Color ink) {
  RectTransform& line = RectTransform::Create("stat", &parent.transform);
  line.SetSize({330, 84});
  Image& disc = Pin(CreatePanel(line, {}, Surface(tone.dark, 100)), {0, 0.5f}, {32, 0}, {62, 62});
  disc.takesTouches = false;
  // Finds the end of the first character in UTF-8 by skipping continuation bytes, those of the
  // form 10xxxxxx. In "Éa" the first letter has two bytes, and both go onto the disc instead of
  // half a character. An empty name starts the search at its end and gives an empty initial.
  const auto letter =
      std::find_if(name.begin() + !name.empty(), name.end(), [](char c) { return (c & 0xC0) != 0x80; });
  CreateText(disc, {name.begin(), letter}, Strong(core::Color::White, 34));
  Text& words = CreateText(line, name, Plain(ink, 32).At(Align::Left));
  words.GetRect().Fill(78, 30, 90, 4);
  Text& value = CreateText(line, "", Strong(ink, 42).At(Align::Right));
  value.GetRect().Fill(200, 30, 4, 0);
  Bar& bar = CreateProgressBar(line, tone);
  bar.GetRect().SetAnchors({0, 0}, {1, 0});
  bar.GetRect().SetOffsets({78, 10}, {-4, 26});
  bar.track = Surface(ink.WithAlpha(0.2f), 100);
  bar.filling = Surface(tone.dark, 100);
  // Without a surface for the full state, an attribute at its maximum keeps its own tone instead
  // of turning green.
  bar.full.reset();
  bar.inset = 0;
  return {line, words, value, bar};
}

Image& CreateBackground(Parent parent, const Surface& surface) {
  Image& ground = CreatePanel(parent, {}, surface);
  ground.GetRect().Fill();
  // Sits on the same object as the image, so the stripes share its rectangle and follow its size.
  ground.GetObject().Add<Stripes>();
  return ground;
}

PopupFrame CreatePopup(Parent parent, std::string_view title, float height) {
  Image& panel = CreatePanel(parent, {PopupWidth, height});
  Image& header = PinToTop(CreatePanel(panel, {}, PanelHeader), 8, 8, 154);
  Text& text = CreateText(header, title, Title(72));
  // With the header's own margin of 8 this leaves 118 on both sides of the panel. A close button
  // reaches 76 inwards, so the title stays clear of it.
  text.GetRect().Fill(110, 0, 110, 0);
  return {panel, text};
}

ScrollColumn CreateScrollColumn(Parent parent) {
  RectTransform& rect = RectTransform::Create("view", &parent.transform);
  rect.Fill();
  // Takes drags that begin between the entries, where nothing else would catch them. The mask
  // below cuts off entries outside the view.
  rect.GetObject().Add<TouchArea>();
  rect.GetObject().Add<RectMask>();
  auto& view = rect.GetObject().Add<ScrollView>();
  RectTransform& content = RectTransform::Create("content", &rect);
  content.SetAnchors({0, 1}, {1, 1});
  // The pivot lies on the upper edge, so the column grows downwards as its content does. The
  // height of 100 set next is only a start, since FitContent takes it over.
  content.SetPivot({0.5f, 1});
  content.SetOffsets({0, -100}, {0, 0});
  content.GetObject().Add<Column>(StackStyle{.spacing = Gap, .stretch = true});
  content.FitContent(false, true);
  return {view, content};
}

GoodsFrame CreateGoods(Parent parent, std::string_view sprite, std::string_view name, const Tone& rarity) {
  Image& frame = CreatePanel(parent, {335, 448}, CardSurface(rarity));
  // Created before the picture, so that it lies behind it. Both are named "icon", so IconOf can't
  // tell them apart; use the picture in the result.
  Pin(CreateIcon(frame, "glow"), {0.5f, 0.63f}, {}, {330, 330});
  // 0.65 of 448 puts the centre at about 291, so the picture ends at 181, just above the strip,
  // which reaches up to 174.
  Image& picture = Pin(CreateIcon(frame, sprite), {0.5f, 0.65f}, {}, {220, 220});
  Image& strip = PinToBottom(CreatePanel(frame, {}, NameStrip), 6, 112, 62);
  strip.takesTouches = false;
  Text& label = CreateText(strip, name, Strong(core::Color::White, 40));
  label.GetRect().Fill(12, 0, 12, 0);
  return {frame, picture, strip, label};
}

CardFrame CreateCard(Parent parent, std::string_view sprite, std::string_view name, const Tone& rarity) {
  const GoodsFrame card = CreateGoods(parent, sprite, name, rarity);
  // The foot of a card holds a bar from 12 to 64 instead of a price button, so the strip moves
  // down to 70 to 136.
  PinToBottom(card.strip, 6, 70, 66);
  Bar& bar = PinToBottom(CreateProgressBar(card.frame), 12, 12, 52);
  // `full` can be dereferenced because CreateProgressBar always sets it. All three get the same
  // corners, so the bar keeps its shape when it fills up.
  for (Surface* surface : {&bar.track, &bar.filling, &*bar.full}) surface->Round(16);
  Text& copies = CreateText(bar, "", Caption(Tone::Player, 36));
  // Sticks out of the card's upper left corner by 12 to the left and 12 above.
  Image& plate = Pin(CreatePanel(card.frame, {}, LevelPlate), {0, 1}, {34, -23}, {92, 70});
  plate.takesTouches = false;
  Text& level = CreateText(plate, "1", Strong(core::Color::White, 48));
  return {card.frame, card.picture, card.name, level, copies, bar};
}

}  // namespace ui::theme
