// The distributor's delivery notes. Nothing is fetched from him: these lines of the menus say so.
#pragma once

void do_receive_kolbrand_ddt();
void cdep_do_receive_kolbrand_ddt();  // of customers' orders
