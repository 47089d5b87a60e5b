/*
 * Forwards layout requests to Layout and picture requests to Canvas.
 */
#include "engine/ui/Element.h"

#include "engine/ui/Canvas.h"

namespace engine {

void Element::SizeChanged() { Layout::MarkChanged(Object()); }

void Element::LookChanged() { Canvas::Repaint(); }

}  // namespace engine
