// make_tables CONTENT: makes the back end's tables and the stage layouts from the sources under CONTENT.

#include <cstdio>

#include "tools/tables/workbench.h"

int main(int count, char **arguments)
{
	if(count != 2) {
		std::fprintf(stderr, "use: make_tables CONTENT\n");
		return 2;
	}
	try {
		MakeContent(arguments[1]);
	} catch(const std::exception &error) {
		std::fprintf(stderr, "make_tables: %s\n", error.what());
		return 1;
	}
	return 0;
}
