"""
What pack.ts starts: blender --background --python run.py -- SCRIPT FOLDER [DETAIL]. Runs make(folder, detail) of a file
beside this one. A detail of 1 makes the full model, less makes its light copy; pictures have none.
"""

import importlib.util
import os
import sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True

from workshop import empty_scene  # noqa: E402

script, folder, *detail = sys.argv[sys.argv.index("--") + 1 :]
spec = importlib.util.spec_from_file_location("maker", os.path.join(here, f"{script}.py"))
maker = importlib.util.module_from_spec(spec)
spec.loader.exec_module(maker)
os.makedirs(folder, exist_ok=True)
empty_scene()
maker.make(folder, *map(float, detail))
