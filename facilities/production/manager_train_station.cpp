#include "facilities/production/manager_train_station.h"

COMPONENT(Manager_TrainStation, RT_TrainStation)
