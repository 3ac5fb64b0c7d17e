#include "norvo/warehouse/area.h"

#include "norvo/warehouse/article_card.h"
#include "norvo/warehouse/article_list.h"
#include "norvo/warehouse/movement_card.h"
#include "norvo/warehouse/stock_verification_print.h"

namespace norvo {

static constexpr ArchiveMaker archives[] = {
    {DBMG::code, new_article_card, nullptr},
    {DBMV::code, new_movement_card, nullptr},
};

static constexpr Command commands[] = {
    panel<StockVerificationPanel>(),
};

static constexpr ListMaker lists[] = {
    {DBMG::code, articles_list},
};

Area warehouse_area()
{
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
