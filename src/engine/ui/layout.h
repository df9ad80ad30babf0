#pragma once

#include "engine/ui/rect_transform.h"

namespace ui {

// Places the children of its object: each gets a slot. Styles are plain data, set as a whole.
class Layout : public core::Behaviour {
 public:
  virtual LayoutSize WidthWanted(const RectTransform& rect) const = 0;  // the width that its children need
  virtual LayoutSize HeightWanted(const RectTransform& rect, float width) const = 0;
  virtual void Arrange(RectTransform& rect) const = 0;

 protected:
  void StyleChanged();
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool _wasEnabled = true;
};

struct Padding {
  float left = 0, bottom = 0, right = 0, top = 0;
  static constexpr Padding All(float width) { return {width, width, width, width}; }
  static constexpr Padding Sides(float across, float along) { return {across, along, across, along}; }
  constexpr core::Vector2 Size() const { return {left + right, bottom + top}; }
};

struct StackStyle {
  float spacing = 0;
  Padding padding;
  float align = 0.5f;    // where the children are if room is left: 0 at the start, 1 at the end
  float across = 0.5f;   // the same across the row or column: 0 is left or bottom, 1 is right or top
  bool stretch = false;  // all are as wide as the column, or as high as the row
  bool reversed = false;
  // Scales children, gaps and padding by one factor, so that together they fill the width. The layout then
  // sets the children's own scale.
  bool scales = false;
};

// Places children side by side, or one below the other. If room is short, children whose hints say
// shrinksFirst shrink before the others. None gets smaller than its least size.
class Stack : public Layout {
 public:
  const StackStyle& Style() const { return _style; }
  void SetStyle(const StackStyle& style) {
    _style = style;
    StyleChanged();
  }

  LayoutSize WidthWanted(const RectTransform& rect) const override;
  LayoutSize HeightWanted(const RectTransform& rect, float width) const override;
  void Arrange(RectTransform& rect) const override;

 protected:
  enum class Axis : uint8_t { Row, Column };
  Stack(Axis axis, const StackStyle& style) : _axis(axis), _style(style) {}

 private:
  struct Sums;
  Sums Sum(const RectTransform& rect, float width) const;
  float ChildWidth(const RectTransform& child, float room, const Sums& row) const;
  float ScaleFor(const RectTransform& rect, float width) const;

  Axis _axis;
  StackStyle _style;
};

class Row : public Stack {
 public:
  CLONEABLE(Row)
  explicit Row(const StackStyle& style = StackStyle()) : Stack(Axis::Row, style) {}
  ~Row() override;
};

class Column : public Stack {
 public:
  CLONEABLE(Column)
  explicit Column(const StackStyle& style = StackStyle()) : Stack(Axis::Column, style) {}
  ~Column() override;
};

struct GridStyle {
  int columns = 0;     // 0: as many as fit
  core::Vector2 cell;  // width 0: columns share the room; height 0: the height that the highest cell asks for
  core::Vector2 spacing;
  Padding padding;
  float align = 0.5f;   // of all columns together, when room is left
  float lastAlign = 0;  // of a last row that isn't full, within the others' width
};

// Equal cells in rows, from the upper left.
class Grid : public Layout {
 public:
  CLONEABLE(Grid)
  explicit Grid(const GridStyle& style = GridStyle()) : _style(style) {}
  const GridStyle& Style() const { return _style; }
  void SetStyle(const GridStyle& style) {
    _style = style;
    StyleChanged();
  }

  LayoutSize WidthWanted(const RectTransform& rect) const override;
  LayoutSize HeightWanted(const RectTransform& rect, float width) const override;
  void Arrange(RectTransform& rect) const override;

 private:
  struct Cells {
    int count = 0, columns = 1;
    core::Vector2 size;
    int Rows() const { return (count + columns - 1) / columns; }
  };
  Cells Divide(const RectTransform& rect, float width) const;
  GridStyle _style;
};

struct FlowStyle {
  core::Vector2 spacing;
  Padding padding;
  float align = 0;  // of each line
};

// Places children like words in a text: each as wide as it wants, and on the next line when one is full.
class Flow : public Layout {
 public:
  CLONEABLE(Flow)
  explicit Flow(const FlowStyle& style = FlowStyle()) : _style(style) {}
  void SetStyle(const FlowStyle& style) {
    _style = style;
    StyleChanged();
  }

  LayoutSize WidthWanted(const RectTransform& rect) const override;
  LayoutSize HeightWanted(const RectTransform& rect, float width) const override;
  void Arrange(RectTransform& rect) const override;

 private:
  FlowStyle _style;
};

}  // namespace ui
