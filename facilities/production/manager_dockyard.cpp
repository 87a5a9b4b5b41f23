#include "facilities/production/manager_dockyard.h"

COMPONENT(Manager_Dockyard, RT_Dockyard)
