#pragma once

#include "engine/ui/layout.h"
#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_section.h"

namespace ui {

// Goods in rows of three.
class ShopCardsGridView : public RegularView {
 public:
  static constexpr int32_t Columns = 3;
  static constexpr float Gap = 25, CellWidth = 321;
  static constexpr float CardHeight = 448, MoneyHeight = 400;  // of cells; MoneyHeight: for coins and gems

  static float HeightOf(size_t cells, float cellHeight);
  static ShopCardsGridView& Create(std::string name, float cellHeight);
};

// Describes a grid whose cells are all of the same type.
template <class Cell>
struct ShopGrid {
  using Info = typename Cell::Info;

  std::string Name;
  float CellHeight = ShopCardsGridView::CardHeight;
  std::vector<Info> (*GetCellsInfo)(const ShopContext& shop);  // in order
  std::function<void(const Info& info, Cell& cell, core::Vector2 position)> Clicked;
  bool (*IsDisabled)(const ShopContext& shop) = nullptr;  // true if nothing can be bought at present
  void (*Shown)(const ShopContext& shop) = nullptr;       // called once for each visit
};

template <class Cell>
class ShopCardsGridViewController : public ShopSectionViewController<ShopCardsGridView> {
 public:
  ShopCardsGridViewController(const ShopRef& shop, ShopGrid<Cell> grid)
      : ShopSectionViewController(ShopCardsGridView::Create(grid.Name, grid.CellHeight)),
        _shop(shop),
        _grid(std::move(grid)) {
    UpdateCells();
  }

  // Reuses the cells, whatever they showed before.
  void UpdateCells() override {
    const std::vector<typename Cell::Info> infos = _grid.GetCellsInfo(*_shop);
    const bool isDisabled = _grid.IsDisabled && _grid.IsDisabled(*_shop);
    for (size_t i = 0; i < infos.size(); ++i) {
      if (i == _cells.size()) AddCell();
      _cells[i]->SetupCell(infos[i], isDisabled);
    }
    for (; _cells.size() > infos.size(); _cells.pop_back()) _cells.back()->GetObject().Destroy();
    theme::RectOf(TView()).SetSize(
        {ShopSection::Width, ShopCardsGridView::HeightOf(infos.size(), _grid.CellHeight)});
  }

  void TransitionEnter() override {
    for (const core::Ref<Cell>& cell : _cells) cell->TransitionEnter(0);
  }

 protected:
  void Present() override {
    if (_grid.Shown) _grid.Shown(*_shop);
  }

 private:
  void AddCell() {
    Cell& cell = Cell::Create(TView());
    cell.SetupCallback([this, &cell](const typename Cell::Info& info, core::Vector2 position) {
      _grid.Clicked(info, cell, position);
    });
    _cells.emplace_back(&cell);
  }

  const ShopRef _shop;
  const ShopGrid<Cell> _grid;
  std::vector<core::Ref<Cell>> _cells;
};

// Plans a section that consists of a grid. Its height is computed from the stock, before any views exist.
template <class Cell>
ShopSectionPlan PlanGrid(const ShopRef& shop, ShopHeading heading, ShopGrid<Cell> grid) {
  const float height = ShopCardsGridView::HeightOf(grid.GetCellsInfo(*shop).size(), grid.CellHeight);
  return {.Heading = std::move(heading), .Height = height, .Create = [shop, grid = std::move(grid)] {
            return ShopSectionPlan::Made(core::Make<ShopCardsGridViewController<Cell>>(shop, grid));
          }};
}

}  // namespace ui
