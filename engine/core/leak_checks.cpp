// The leak checker reads the thread-local data of libraries that are loaded on the way, and
// now and then mistakes where it lies and breaks off. It looks everywhere else, and passes
// over what those libraries keep there.

extern "C" const char *__lsan_default_options();
extern "C" const char *__lsan_default_suppressions();

const char *__lsan_default_options() { return "use_tls=0:print_suppressions=0"; }
const char *__lsan_default_suppressions()
{
	return "leak:elf/dl-\n"
	       "leak:libSDL2\n"
	       "leak:libglib-2.0\n"
	       "leak:libpulse\n"
	       "leak:ld-linux\n"
	       "leak:libxml2\n"
	       "leak:libEGL_mesa\n"
	       "leak:swrast_dri\n"
	       "leak:libgallium\n"
	       "leak:librsvg\n"
	       "leak:libLLVM\n";
}
