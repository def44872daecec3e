Clip "main" {length = 1, loop = true, nodes = {[""] = {pos = {y = smooth {0, 0, 0.5, 1, 1, 0}}}}}
