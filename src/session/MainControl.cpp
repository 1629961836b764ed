#include "session/MainControl.h"

void MainControl::initData() { con.Send(100639); }
