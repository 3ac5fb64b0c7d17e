// The one routine that draws a page, for PDF, paper and screen alike.
#pragma once

#include "kt4/platform/page.h"

class QPainter;

namespace platform {

// From the painter's origin, `scale` of its pixels to the point.
void draw_page(QPainter& painter, const Page& page, double scale);

}
