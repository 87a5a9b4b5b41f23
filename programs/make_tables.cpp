// Makes the back end's tables and the battle maps from their sources under content/, into "made" beside itself.

#include <exception>

#include "engine/core/log.h"
#include "tools/tables/workbench.h"

int main()
{
	try {
		MakeContent();
	} catch(const std::exception &error) {
		LogError(error.what());
	}
	return ErrorCount() > 0;
}
