#include "facilities/command/manager_academy.h"

COMPONENT(Manager_Academy, RT_Academy)
