/*
 * Turns a tap on the cell's button into a virtual call, which by default passes the cell to the
 * subscribers of OnCellSelected.
 */
#include "ui/lists/ScrollViewContentCell.h"

#include "engine/ui/Button.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

void ScrollViewContentCell::Bind(engine::Binding& bind) { bind.PlaceRest("PlainCell"); }

void ScrollViewContentCell::OnCreated() {
  Button().onClick.Add([this] { OnContentCellSelected(); });
}

void ScrollViewContentCell::OnContentCellSelected() { OnCellSelected(*this); }

void ScrollViewContentCell::SetSelectable(bool selectable) { Button().SetEnabled(selectable); }

// Adds a button on first use, so templates don't need one.
engine::Button& ScrollViewContentCell::Button() const { return Object().GetOrAdd<engine::Button>(); }

}  // namespace corvane
