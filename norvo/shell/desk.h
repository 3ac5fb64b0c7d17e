// The desk beside the menus: whose company is open, which of its warehouses, in which year, and who works on
// it.
#pragma once

namespace norvo {

void show_company_on_desk();
void follow_company_on_desk();  // at idle: a card may have renamed the company or a warehouse
void open_desk();               // asks for another company or warehouse

}
