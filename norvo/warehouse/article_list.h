// The list of articles: with their stock, and toned by what became of their purchase price.
#pragma once

namespace norvo {

struct ListLogic;

void articles_list(ListLogic& list);

}
